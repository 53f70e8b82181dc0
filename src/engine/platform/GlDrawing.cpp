/*
 * Draws the engine's pictures with OpenGL ES 3.0 in an SDL window, shown or hidden. Clears,
 * meshes, quads and copies go into render textures; Present then copies the screen's texture to
 * the window. Textures, targets and meshes get their device objects when first needed and are sent
 * again when their version has moved. Device objects that die leave only their names in a shared
 * list, which Present empties. Bindings and most state are remembered and sent only on a change,
 * so code that calls GL directly has to keep those fields in step.
 */
#include "GlPrograms.h"
#include "engine/Drawing.h"

#include <SDL2/SDL.h>

#include <cstdlib>
#include <iostream>

namespace engine {

namespace {

// Corners of meshes and of gathered quads come in through the same places; what one of them lacks is a constant.
enum Place : GLuint { PlacePosition, PlaceUV, PlaceColor, PlaceNormal, PlaceSlot, PlaceObject };

// Where a copy's source or a quad batch's first texture takes the place of the material's own.
const PropertyId MAIN_TEXTURE("_MainTex");

// A fresh one stands at version 0, so Upload sends pixels as soon as the texture's own version
// differs from that.
struct GlTexture final : DeviceData {
  GlTexture(uint32_t backEnd, GarbagePtr garbage) : DeviceData(backEnd), garbage(std::move(garbage)) {
    glGenTextures(1, &id);
  }
  // Makes no GL call, it only notes the name. A texture may therefore die at any moment between
  // two draws, and even after the drawing: its share in the list keeps the list alive.
  ~GlTexture() override { garbage->textures.push_back(id); }

  GarbagePtr garbage;
  GLuint id = 0;
  uint32_t version = 0;
  int width = 0, height = 0;
  int bytesPerPixel = 0;
  // -1 means not told yet, so the first Bind sets both. They are kept here and not by unit,
  // because GL stores them with the texture.
  int filter = -1, wrap = -1;
};

struct GlTarget final : DeviceData {
  GlTarget(uint32_t backEnd, GarbagePtr garbage) : DeviceData(backEnd), garbage(std::move(garbage)) {}
  ~GlTarget() override {
    garbage->textures.push_back(texture);
    // Name 0 was never made: without multisampling there is no sampled frame or colour store,
    // without depth no depth store.
    for (const GLuint name : {frame, sampledFrame})
      if (name != 0) garbage->frames.push_back(name);
    for (const GLuint name : {depth, sampledColor})
      if (name != 0) garbage->stores.push_back(name);
  }
  // Compares what was asked for, not what the device granted. A texture that wants 8 samples where
  // only 4 are possible still fits its target and is not rebuilt at each use.
  bool Fits(const RenderTexture& t) const {
    return width == t.width() && height == t.height() && depthBits == t.depth && format == t.format &&
           antiAliasing == t.antiAliasing;
  }
  // For drawing only. Who reads or samples wants `frame` or `texture`, after Resolve.
  GLuint drawFrame() const { return sampledFrame != 0 ? sampledFrame : frame; }

  GarbagePtr garbage;
  GLuint texture = 0, frame = 0;
  /// With more than one sample a pixel, cameras draw here, and `frame` gets the result when somebody looks.
  GLuint sampledFrame = 0, sampledColor = 0, depth = 0;
  // Set by every clear, draw and copy into the target and taken back by Resolve, so that looking
  // twice at an unchanged target copies its samples once.
  bool unresolved = false;
  int width, height, depthBits, antiAliasing;
  RenderTextureFormat format;
  int filter = -1, wrap = -1;
};

// The vertex array remembers the layout of the corners and the index buffer; `buffers` holds the
// corners first, then the indices.
struct GlMesh final : DeviceData {
  GlMesh(uint32_t backEnd, GarbagePtr garbage) : DeviceData(backEnd), garbage(std::move(garbage)) {
    glGenVertexArrays(1, &array);
    glGenBuffers(2, buffers);
  }
  ~GlMesh() override {
    garbage->arrays.push_back(array);
    garbage->buffers.insert(garbage->buffers.end(), std::begin(buffers), std::end(buffers));
  }

  GarbagePtr garbage;
  GLuint array = 0, buffers[2] = {};
  uint32_t version = 0;
  // Whether the places of the object rows are switched on in this vertex array. That switch
  // belongs to the array, so each mesh has to remember its own.
  bool instanced = false;
};

// One corner as it lies in the buffer, all its parts side by side. Upload gives GL the offsets
// from this struct, so a new member needs a `point` call there.
struct MeshCorner {
  Vector3 position, normal;
  Vector2 uv;
  uint32_t color;
};

/// The rows that a corner's place is multiplied by.
struct ObjectRows {
  // The fourth row is left out, as it is 0, 0, 0, 1 for a matrix that only moves, turns and
  // scales. A move by 5 along x gives the first row 1, 0, 0, 5. Each row fills one vertex
  // attribute, from PlaceObject to PlaceObject + 2.
  Vector4 rows[3];
  explicit ObjectRows(const Matrix4& m) {
    for (int r = 0; r < 3; ++r) rows[r] = {m.at(r, 0), m.at(r, 1), m.at(r, 2), m.at(r, 3)};
  }
};

// Owns the window and the context from its construction on; the destructor gives up both. The
// context must be current already when it is built, since the constructor makes buffers and
// programs.
class GlDrawing final : public Drawing {
 public:
  // `size` is that of the picture, which need not be the window's.
  GlDrawing(const SDL_Point& size, int antiAliasing, SDL_Window* window, SDL_GLContext context)
      : Drawing(size.x, size.y, antiAliasing), f_window(window), f_context(context) {
    f_deviceName = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // ES 3.0 can draw into half-float textures only with an extension. Without one MakeTarget
    // takes eight bits a channel instead, and Read has to follow the same choice.
    f_abilities.halfFloat = epoxy_has_gl_extension("GL_EXT_color_buffer_half_float") ||
                  epoxy_has_gl_extension("GL_EXT_color_buffer_float");
    glGetIntegerv(GL_MAX_SAMPLES, &f_mostSamples);
    // Front faces run clockwise here, against GL's default. OnDrawMesh turns this round for
    // mirrored objects and has to put it back.
    glFrontFace(GL_CW);
    glGenBuffers(1, &f_viewBlock);
    glGenBuffers(1, &f_lightBlock);
    // The two buffers stay at binding points 0 and 1 for good. OnSetView and SetLights only give
    // them new content, which leaves the binding as it is.
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, f_viewBlock);
    glBindBufferBase(GL_UNIFORM_BUFFER, 1, f_lightBlock);
    glGenBuffers(1, &f_instances);
    MakeQuadArray();
    f_quadProgram = f_programs.BuildQuads(false);
    f_copyProgram = f_programs.BuildCopy();
  }

  ~GlDrawing() override {
    // The screen goes while the context still lives. Its names end up in the garbage and need no
    // deletion of their own, because the context takes its objects with it.
    f_screen = nullptr;
    SDL_GL_DeleteContext(f_context);
    SDL_DestroyWindow(f_window);
  }

  std::string_view deviceName() const override { return f_deviceName; }

  // Where the picture lies in the window, in shares of the window's sides, as large as fits
  // without distortion and centred. An 800x600 picture in a 1000x600 window has scale 1 and 100
  // pixels free on either side, which gives 0.1, 0, 0.8, 1.
  Rect shownArea() const override {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(f_window, &width, &height);
    // A window without any area would otherwise lead to a division by zero below.
    const float w = static_cast<float>(std::max(width, 1)), h = static_cast<float>(std::max(height, 1));
    const float scale = std::min(w / static_cast<float>(f_screen->width()), h / static_cast<float>(f_screen->height()));
    // Whole pixels: a picture that fits stays sharp.
    const float shownWidth = std::round(static_cast<float>(f_screen->width()) * scale),
                shownHeight = std::round(static_cast<float>(f_screen->height()) * scale);
    return {std::floor((w - shownWidth) / 2) / w, std::floor((h - shownHeight) / 2) / h, shownWidth / w, shownHeight / h};
  }

  void Present() override {
    // Comes before the early return, so that dead objects are deleted in frames that show nothing
    // new as well.
    f_garbage->Empty();
    // GL may hand out a deleted name again. If the old one were still remembered, Bind would take
    // the new texture for bound and leave the unit empty.
    std::ranges::fill(f_bound, 0);
    // A repeated picture ends here without a copy or a swap, unless the window was exposed and
    // needs its content again. The flag is taken back either way.
    if (!std::exchange(exposed, false) && repeated()) return;
    Resolve(*f_screen);
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(f_window, &width, &height);
    const Rect area = shownArea();
    // Turns the shares back into the whole pixels that shownArea started from; rounding removes
    // the float error, so 0.1 of 1000 is 100 and not 99 or 101.
    const auto pixel = [](float share, int side) { return GLint(std::lround(share * static_cast<float>(side))); };
    const GLint left = pixel(area.x, width), bottom = pixel(area.y, height);
    const GLint right = pixel(area.xMax(), width), top = pixel(area.yMax(), height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Target(*f_screen).frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The scissor would cut both the clearing and the copy into the window.
    glDisable(GL_SCISSOR_TEST);
    // Only a picture that leaves borders needs them blackened. Clearing obeys the colour mask,
    // which the last quads may have changed, so it is opened first.
    if (right - left < width || top - bottom < height) {
      glColorMask(true, true, true, true);
      glClearColor(0, 0, 0, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
    // At equal size each pixel is taken over as it is; only a scaled picture is smoothed.
    const bool exact = right - left == f_screen->width() && top - bottom == f_screen->height();
    glBlitFramebuffer(0, 0, f_screen->width(), f_screen->height(), left, bottom, right, top, GL_COLOR_BUFFER_BIT,
                      exact ? GL_NEAREST : GL_LINEAR);
    SDL_GL_SwapWindow(f_window);
    // GL keeps an error until it is asked for, so this one may come from any call since the last
    // picture that was shown.
    if (const GLenum error = glGetError(); error != GL_NO_ERROR) std::cerr << "Drawing error " << error << std::endl;
  }

  // Gives the texture a target of this back end that matches its present settings, and keeps the
  // one it has if that still fits. A new target does not take over the old content. False only for
  // a destroyed texture.
  bool Create(RenderTexture& texture) override {
    if (texture.destroyed()) return false;
    auto* target = static_cast<GlTarget*>(texture.device.get());
    if (target != nullptr && target->backEnd == f_number && target->Fits(texture)) return true;
    texture.device = MakeTarget(texture);
    return true;
  }

  // Reads a rectangle as four bytes a pixel, the lowest row first; without a source, from the
  // screen. Parts outside the texture are left untouched in `pixels`, and nothing is written at
  // all if the buffer is too small for the whole rectangle.
  void Read(RenderTexture* source, int x, int y, int width, int height, std::span<uint8_t> pixels) override {
    RenderTexture& from = source != nullptr ? *source : *f_screen;
    if (!Create(from)) return;
    Resolve(from);
    const int right = std::min(x + width, from.width()), top = std::min(y + height, from.height());
    const int left = std::max(x, 0), bottom = std::max(y, 0);
    if (right <= left || top <= bottom || pixels.size() < static_cast<size_t>(width) * height * 4) return;
    glBindFramebuffer(GL_FRAMEBUFFER, Target(from).frame);
    // Rows keep the length that was asked for, even when fewer pixels of each are read.
    glPixelStorei(GL_PACK_ROW_LENGTH, width);
    // ES hands out float colours only as floats, so these take a detour through a buffer of their
    // own.
    const GLenum type = from.format == RenderTextureFormat::ARGBHalf && f_abilities.halfFloat ? GL_FLOAT : GL_UNSIGNED_BYTE;
    // The first pixel that exists. With x = -1, y = 0 and width 4, left is 0 and writing starts
    // one pixel in, at byte 4.
    uint8_t* const to = pixels.data() + (static_cast<size_t>(bottom - y) * width + (left - x)) * 4;
    if (type == GL_UNSIGNED_BYTE) {
      glReadPixels(left, bottom, right - left, top - bottom, GL_RGBA, type, to);
    } else {
      // The floats lie tightly packed, without the gaps of a clipped rectangle; the loop below
      // puts the gaps back.
      glPixelStorei(GL_PACK_ROW_LENGTH, 0);
      std::vector<float> floats(static_cast<size_t>(right - left) * (top - bottom) * 4);
      glReadPixels(left, bottom, right - left, top - bottom, GL_RGBA, type, floats.data());
      // `i / row` is the row and `i % row` the channel within it. Values beyond 0 to 1 are cut
      // off, the others rounded: 0.5 becomes 127.5 + 0.5, so 128.
      for (size_t i = 0, row = static_cast<size_t>(right - left) * 4; i < floats.size(); ++i)
        to[i / row * width * 4 + i % row] = static_cast<uint8_t>(std::clamp(floats[i], 0.0f, 1.0f) * 255 + 0.5f);
    }
    glPixelStorei(GL_PACK_ROW_LENGTH, 0);
    // Drawing goes on in the current target, as if nothing had been read.
    glBindFramebuffer(GL_FRAMEBUFFER, Target(*f_target).drawFrame());
  }

 protected:
  // The window gets only a copy of the screen's texture, so the picture is still there after a
  // swap.
  bool keepsPicture() const override { return true; }

  // Takes the corners that the following OnDrawQuads calls pick their ranges from, four to a quad.
  // The indices depend on nothing but the number of quads, so they are rebuilt only when there are
  // more than ever before.
  void OnSetQuads(std::span<const QuadVertex> vertices) override {
    if (vertices.empty()) return;
    glBindVertexArray(f_quadArray);
    glBindBuffer(GL_ARRAY_BUFFER, f_quadBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
    const size_t quads = vertices.size() / 4;
    if (quads <= f_indexedQuads) return;
    // Grows at least to double, so that slowly rising numbers do not rebuild it each time: with
    // 100 indexed, 120 quads lead to 200.
    f_indexedQuads = std::max(quads, f_indexedQuads * 2);
    std::vector<uint32_t> indices;
    indices.reserve(f_indexedQuads * 6);
    // Two triangles a quad that share its diagonal; the second quad gets 4, 5, 6 and 4, 6, 7.
    for (uint32_t i = 0; i < f_indexedQuads * 4; i += 4)
      indices.insert(indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
    // Goes into the index buffer that f_quadArray remembers, which is why that array has to be
    // bound above.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
  }

  // The target is made or renewed first, since a texture may come here without a device or with
  // changed settings.
  void OnSetTarget(RenderTexture& target) override {
    Create(target);
    glBindFramebuffer(GL_FRAMEBUFFER, Target(target).drawFrame());
  }

  void OnSetView(const View& view) override {
    glViewport(view.x, view.y, view.width, view.height);
    // The order must be that of the block in the shaders. Matrices and vectors of four alone need
    // no padding, so both sides agree on the offsets.
    struct {
      Matrix4 viewProjection;
      Vector4 eye, ambient, target, seconds;
      Matrix4 worldToShadows;
      Vector4 shadow;
    } block;
    const float width = static_cast<float>(f_target->width()), height = static_cast<float>(f_target->height());
    block.viewProjection = view.projection * view.view;
    block.eye = {view.eye.x, view.eye.y, view.eye.z, 1};
    block.ambient = {view.ambient.r, view.ambient.g, view.ambient.b, 1};
    // The size and the size of one pixel: a target 1280 wide has 1280 and 1/1280.
    block.target = {width, height, 1 / width, 1 / height};
    block.seconds = {view.time, 0, 0, 0};
    block.worldToShadows = view.worldToShadows;
    // The third value is the width of one pixel of the shadow texture, 1/2048 for one of 2048.
    block.shadow = {view.shadowStrength, view.shadowBias, view.shadows != nullptr ? 1.0f / view.shadows->width() : 1, 0};
    // Bound without Bind, which would replace the filter that MakeTarget chose for comparing
    // depths. The name is noted all the same, so that f_bound stays true.
    if (view.shadows != nullptr) {
      glActiveTexture(GL_TEXTURE0 + SHADOW_UNIT);
      glBindTexture(GL_TEXTURE_2D, f_bound[SHADOW_UNIT] = Target(*view.shadows).texture);
    }
    glBindBuffer(GL_UNIFORM_BUFFER, f_viewBlock);
    glBufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_DYNAMIC_DRAW);
  }

  void OnClear(uint32_t parts, const Color& color) override {
    // Clearing ignores the viewport; the scissor keeps it within the view, so that several views
    // can share a target.
    glEnable(GL_SCISSOR_TEST);
    glScissor(f_view.x, f_view.y, f_view.width, f_view.height);
    GLbitfield bits = 0;
    if (parts & ClearColor) {
      bits |= GL_COLOR_BUFFER_BIT;
      glColorMask(true, true, true, true);
      // Targets hold colours already multiplied by their alpha. Red at half alpha is cleared to
      // 0.5, 0, 0, 0.5.
      glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    }
    // Depth and stencil are cleared only where their masks let writes through. SetDepthWrite opens
    // the first, so that the remembered state stays right.
    if (parts & ClearDepth) {
      bits |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
      SetDepthWrite(true);
      glStencilMask(0xFF);
    }
    glClear(bits);
    glDisable(GL_SCISSOR_TEST);
    Target(*f_target).unresolved = true;
  }

  // Draws one material's part of the mesh once for each matrix; there must be at least one. A
  // single object gets its rows as constants, several get them from a buffer in one call.
  void OnDrawMesh(Mesh& mesh, size_t materialIndex, const Material& material, std::span<const Matrix4> matrices,
                  const LightSet& lights) override {
    GlMesh& device = Upload(mesh);
    // Has to come before ForEachPass: it also decides which variant of the program is looked up
    // there.
    SetLights(lights);
    glBindVertexArray(device.array);
    SetMask(0, QuadBatch::MaskStep::None, false);
    // Each entry is where the next material begins. Starts of 30 and 90 among 120 indices give the
    // parts 0 to 30, 30 to 90 and 90 to 120.
    const size_t first = materialIndex == 0 ? 0 : mesh.materialStarts[materialIndex - 1];
    const size_t end = materialIndex < mesh.materialStarts.size() ? mesh.materialStarts[materialIndex] : mesh.triangles.size();
    // Empty parts and starts beyond the triangles draw nothing.
    if (end <= first || end > mesh.triangles.size()) return;
    const auto* offset = reinterpret_cast<const void*>(first * sizeof(uint32_t));
    const bool instanced = matrices.size() > 1;
    if (instanced != device.instanced) {
      // Switched off, these places take the constants that SetObject sets; switched on, they read
      // from the buffer.
      for (GLuint row = 0; row < 3; ++row)
        instanced ? glEnableVertexAttribArray(PlaceObject + row) : glDisableVertexAttribArray(PlaceObject + row);
      device.instanced = instanced;
    }
    if (instanced) {
      f_rows.clear();
      for (const Matrix4& matrix : matrices) f_rows.emplace_back(matrix);
      glBindBuffer(GL_ARRAY_BUFFER, f_instances);
      glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(f_rows.size() * sizeof(ObjectRows)), f_rows.data(), GL_STREAM_DRAW);
      for (GLuint row = 0; row < 3; ++row) {
        glVertexAttribPointer(PlaceObject + row, 4, GL_FLOAT, false, sizeof(ObjectRows),
                              reinterpret_cast<void*>(row * sizeof(Vector4)));
        // Moves on by one set of rows for each object instead of for each corner.
        glVertexAttribDivisor(PlaceObject + row, 1);
      }
    } else {
      SetObject(matrices[0]);
    }
    if (mesh.colors.empty()) glVertexAttrib4f(PlaceColor, 1, 1, 1, 1);
    // Mirroring reverses the order of corners. Only the first matrix is asked, so the matrices of
    // one call must be all mirrored or all not.
    glFrontFace(IsMirrored(matrices[0]) ? GL_CCW : GL_CW);
    ForEachPass(material, -1, nullptr, [&] {
      if (instanced)
        glDrawElementsInstanced(GL_TRIANGLES, GLsizei(end - first), GL_UNSIGNED_INT, offset, GLsizei(matrices.size()));
      else
        glDrawElements(GL_TRIANGLES, GLsizei(end - first), GL_UNSIGNED_INT, offset);
    });
    glFrontFace(GL_CW);
    Target(*f_target).unresolved = true;
  }

  // Draws a range of the quads that OnSetQuads has sent, inside the masks around them. With a
  // material its passes do the work, without one the built-in quad program.
  void OnDrawQuads(const QuadBatch& batch) override {
    glBindVertexArray(f_quadArray);
    // The corners are already in their final places, so the object's matrix stays the identity.
    SetObject(Matrix4());
    // Quads carry no normals, and their array leaves that place switched off; this constant serves
    // the shaders that ask for one.
    glVertexAttrib3f(PlaceNormal, 0, 0, -1);
    SetMask(batch.maskDepth, batch.maskStep, batch.hidden);
    const auto draw = [&] {
      // The offset is in bytes: quad 3 begins at index 18, which is byte 72.
      glDrawElements(GL_TRIANGLES, GLsizei(batch.quadCount * 6), GL_UNSIGNED_INT,
                     reinterpret_cast<void*>(static_cast<size_t>(batch.firstQuad) * 6 * sizeof(uint32_t)));
    };
    if (batch.material != nullptr) {
      // Quads are unlit. Sending empty lights also takes back the shadow and picture variants that
      // the last mesh may have chosen.
      SetLights(LightSet());
      ForEachPass(*batch.material, -1, batch.textures[0], draw);
    } else {
      f_programs.Use(sparing && batch.textureCount == 1 ? SingleProgram() : f_quadProgram);
      SetState({.blend = BlendMode::Premultiplied, .cull = CullMode::Off, .depthTest = true, .depthWrite = false});
      for (int i = 0; i < batch.textureCount; ++i) Bind(i, batch.textures[i], 'w');
      draw();
    }
    SetMask(0, QuadBatch::MaskStep::None, false);
    Target(*f_target).unresolved = true;
  }

  // Draws a rectangle over the whole view with `source` as main texture, through one pass of the
  // material, or all of them for -1. Without a usable shader the plain copy program does it.
  void OnCopy(Texture* source, RenderTexture& target, const Material* material, int pass) override {
    glBindVertexArray(f_copyArray);
    SetObject(Matrix4());
    glVertexAttrib4f(PlaceColor, 1, 1, 1, 1);
    SetMask(0, QuadBatch::MaskStep::None, false);
    const auto draw = [] { glDrawArrays(GL_TRIANGLE_STRIP, 0, 4); };
    if (material != nullptr && Usable(material->shader()) != nullptr) {
      // While this is set, ForEachPass ignores depth and culling and looks up no light variants,
      // since f_shadowless and f_pictured still tell of the last draw. It must be taken back
      // before the next mesh.
      f_copying = true;
      ForEachPass(*material, pass, source, draw);
      f_copying = false;
    } else {
      f_programs.Use(f_copyProgram);
      SetState({.cull = CullMode::Off, .depthTest = false, .depthWrite = false});
      Bind(0, source, 'w');
      draw();
    }
    Target(target).unresolved = true;
  }

 private:
  // Only for textures that went through Create: the device is neither checked for null nor for its
  // kind.
  static GlTarget& Target(RenderTexture& texture) { return static_cast<GlTarget&>(*texture.device); }

  /// Prepares each pass of the material, or only the one asked for, and draws with it. A material without a usable
  /// shader draws plainly.
  template <class F>
  void ForEachPass(const Material& material, int only, Texture* mainTexture, F draw) {
    Shader* shader = Usable(material.shader());
    if (shader == nullptr || !shader->isSupported) shader = Shader::Plain().get();
    for (int pass = 0; pass < static_cast<int>(shader->passes.size()); ++pass) {
      if (only >= 0 && pass != only) continue;
      // Keyword bits have a meaning only for the material's own shader, so the plain one that
      // stands in gets none.
      Program* program = f_programs.Find(*shader, shader == material.shader().get() ? material.keywordBits() : 0, pass,
                                         f_shadowless && !f_copying, f_pictured && !f_copying);
      // Id 0 means there is no program to draw with. Another shader then starts over with all
      // passes, which ends only if it counts as unsupported by now, so that the plain one steps
      // in. The plain one itself gives up.
      if (program->id == 0) {
        if (shader != Shader::Plain().get()) ForEachPass(material, -1, mainTexture, draw);
        return;
      }
      f_programs.Use(program->id);
      // A copy, because a copying draw changes the state and the shader must keep its own.
      ShaderPass state = shader->passes[pass];
      if (f_copying) state.cull = CullMode::Off, state.depthTest = state.depthWrite = false;
      SetState(state);
      SetProperties(*program, material, mainTexture);
      draw();
    }
  }

  // Uniforms stay with their program, so values are sent only if this program last saw another
  // material version. The comparison knows nothing but the number, and so relies on different
  // contents never sharing one.
  void SetProperties(Program& program, const Material& material, Texture* mainTexture) {
    const bool changed = std::exchange(program.materialVersion, material.version()) != material.version();
    if (changed && program.placement >= 0) SetPlacement(program.placement, material.Find(MAIN_TEXTURE));
    for (const Program::Property& property : program.properties) {
      // Textures are looked at each time: their units are shared by all programs, and others may
      // have bound something else since.
      if (property.type == ShaderProperty::Type::Texture) {
        SetTexture(property, material.Find(property.id), property.id == MAIN_TEXTURE ? mainTexture : nullptr, changed);
        continue;
      }
      if (!changed) continue;
      const Material::Value* value = material.Find(property.id);
      // What the material does not set falls back to the shader's default.
      const Vector4& v = value != nullptr ? value->value : property.value;
      if (property.type == ShaderProperty::Type::Int) glUniform1i(property.place, material.GetInt(property.id));
      else if (property.type == ShaderProperty::Type::Float) glUniform1f(property.place, v.x);
      else glUniform4f(property.place, v.x, v.y, v.z, v.w);
    }
  }

  /// `instead` goes before the material's own.
  void SetTexture(const Program::Property& property, const Material::Value* value, Texture* instead, bool changed) {
    Texture* texture = instead != nullptr ? instead : value != nullptr ? Usable(value->texture) : nullptr;
    if (property.place >= 0) Bind(property.unit, texture, property.texture);
    if (property.placement >= 0 && changed) SetPlacement(property.placement, value);
    // A negative place means that the shader has no such uniform.
    if (property.size < 0) return;
    const float w = texture != nullptr ? static_cast<float>(texture->width()) : 1,
                h = texture != nullptr ? static_cast<float>(texture->height()) : 1;
    // Sent even if the material is unchanged, since `instead` may differ from draw to draw. A
    // 256x128 texture gives 1/256, 1/128, 256, 128.
    glUniform4f(property.size, 1 / w, 1 / h, w, h);
  }

  static void SetPlacement(GLint place, const Material::Value* value) {
    // Scale in the first two, offset in the last two; without a value the texture is neither
    // scaled nor moved.
    const Vector4 p = value != nullptr ? value->placement : Vector4{1, 1, 0, 0};
    glUniform4f(place, p.x, p.y, p.z, p.w);
  }

  /// Only who spares needs it.
  GLuint SingleProgram() {
    if (f_singleProgram == 0) f_singleProgram = f_programs.BuildQuads(true);
    return f_singleProgram;
  }

  // State, told to the device only where it changes

  void SetDepthWrite(bool write) {
    if (f_depthWrite != write) glDepthMask(f_depthWrite = write);
  }

  void SetState(const ShaderPass& pass) {
    const auto toggle = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    if (f_blend != pass.blend) {
      f_blend = pass.blend;
      toggle(GL_BLEND, pass.blend != BlendMode::Off);
      // Alpha adds up to how much of the target is covered.
      switch (pass.blend) {
        case BlendMode::Off: break;
        // Alpha 0.5 over a target covered by 0.5 gives 0.5 + 0.5 * 0.5 = 0.75.
        case BlendMode::Alpha: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        // Adds light but leaves the target's alpha alone, as Multiply does too.
        case BlendMode::Add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
        case BlendMode::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
        // The colour has its alpha in it already, so it is added in full.
        case BlendMode::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
      }
    }
    if (f_cull != pass.cull) {
      f_cull = pass.cull;
      toggle(GL_CULL_FACE, pass.cull != CullMode::Off);
      glCullFace(pass.cull == CullMode::Front ? GL_FRONT : GL_BACK);
    }
    // A depth that is written but not tested has to be tested against nothing.
    if (const bool test = pass.depthTest || pass.depthWrite; f_depthTest != test) toggle(GL_DEPTH_TEST, f_depthTest = test);
    if (const GLenum compare = pass.depthTest ? GL_LEQUAL : GL_ALWAYS; f_depthCompare != compare)
      glDepthFunc(f_depthCompare = compare);
    SetDepthWrite(pass.depthWrite);
  }

  // The stencil counts how many masks cover a pixel, and content is drawn only where that count
  // equals its depth. Enter at depth 1 raises 1 to 2 within the mask's shape, content at depth 2
  // then shows there, and Leave at depth 1 looks for 2 and lowers it to 1 again.
  void SetMask(int depth, QuadBatch::MaskStep step, bool hidden) {
    const bool masked = depth > 0 || step != QuadBatch::MaskStep::None;
    if (masked != f_masked) (f_masked = masked) ? glEnable(GL_STENCIL_TEST) : glDisable(GL_STENCIL_TEST);
    const bool shown = !hidden && step != QuadBatch::MaskStep::Leave;
    // Sent each time and not remembered, because OnClear and Present open the mask directly.
    glColorMask(shown, shown, shown, shown);
    if (!masked) return;
    // What stands before a mask does not change its shape.
    const GLenum change = step == QuadBatch::MaskStep::None ? GL_KEEP : step == QuadBatch::MaskStep::Enter ? GL_INCR : GL_DECR;
    glStencilFunc(GL_EQUAL, step == QuadBatch::MaskStep::Leave ? depth + 1 : depth, 0xFF);
    glStencilOp(GL_KEEP, change, change);
  }

  // Sets the constants of the three places. They belong to the context and not to a vertex array,
  // so they reach whichever array has these places switched off.
  static void SetObject(const Matrix4& matrix) {
    const ObjectRows object(matrix);
    for (GLuint row = 0; row < 3; ++row) glVertexAttrib4fv(PlaceObject + row, &object.rows[row].x);
  }

  // Packs the lights into their uniform block and chooses the program variants for the next draws.
  // Those two flags are set before the comparison below, since they matter even if the block has
  // not changed.
  void SetLights(const LightSet& lights) {
    struct {
      Vector4 place[LightSet::MOST], direction[LightSet::MOST], color[LightSet::MOST];
      int32_t count[4] = {};
      Matrix4 worldToPicture;
    } block;
    for (int i = 0; i < lights.count; ++i) {
      const SurfaceLight& l = lights.lights[i];
      block.place[i] = {l.position.x, l.position.y, l.position.z, l.range};
      block.direction[i] = {l.direction.x, l.direction.y, l.direction.z, l.innerCone};
      block.color[i] = {l.color.r, l.color.g, l.color.b, l.outerCone};
    }
    // -1 says that no light throws shadows, also when the view has no shadow texture.
    block.count[0] = lights.count, block.count[1] = f_view.shadows != nullptr ? lights.shadowing : -1;
    f_pictured = lights.picture != nullptr;
    if (f_pictured) {
      block.count[2] = lights.throwing, block.worldToPicture = lights.worldToPicture;
      Bind(PICTURE_UNIT, lights.picture, 'w');
    }
    // A processor that draws would look for them all the same, and only then see that there are none.
    f_shadowless = sparing && block.count[1] < 0;
    // The bytes sent last are kept, so meshes that follow each other under the same lights share
    // one upload.
    if (f_lights.size() == sizeof block && std::memcmp(f_lights.data(), &block, sizeof block) == 0) return;
    const auto* bytes = reinterpret_cast<const uint8_t*>(&block);
    f_lights.assign(bytes, bytes + sizeof block);
    glBindBuffer(GL_UNIFORM_BUFFER, f_lightBlock);
    glBufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_DYNAMIC_DRAW);
  }

  // Textures

  void Bind(int unit, Texture* texture, char otherwise) {
    if (texture == nullptr || texture->destroyed()) texture = Substitute(otherwise);
    GLuint id;
    int* filter;
    int* wrap;
    if (auto* target = dynamic_cast<RenderTexture*>(texture)) {
      Create(*target);
      // Samples have to be gathered before the texture can be read; this also binds the current
      // target again.
      Resolve(*target);
      GlTarget& device = Target(*target);
      id = device.texture, filter = &device.filter, wrap = &device.wrap;
    } else {
      // A blank texture is never uploaded; a clear pixel stands in for it.
      if (static_cast<Texture2D*>(texture)->blank()) texture = Substitute('c');
      GlTexture& device = Upload(static_cast<Texture2D&>(*texture));
      id = device.id, filter = &device.filter, wrap = &device.wrap;
    }
    const bool isNew = f_bound[unit] != id;
    const bool otherFilter = *filter != static_cast<int>(texture->filter), otherWrap = *wrap != static_cast<int>(texture->wrap);
    if (!isNew && !otherFilter && !otherWrap) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, f_bound[unit] = id);
    if (otherFilter) {
      const auto* picture = dynamic_cast<Texture2D*>(texture);
      const bool smooth = texture->filter != TextureFilter::Point, mips = picture != nullptr && picture->mipMaps;
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
      // Mip maps are used for shrinking whatever the filter is, so Point shows only in enlarged
      // pictures of such a texture.
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mips ? GL_LINEAR_MIPMAP_LINEAR : smooth ? GL_LINEAR : GL_NEAREST);
      *filter = static_cast<int>(texture->filter);
    }
    if (otherWrap) {
      const GLint mode = texture->wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, mode);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, mode);
      *wrap = static_cast<int>(texture->wrap);
    }
  }

  /// "white", "black" or "clear" by its first letter.
  Texture* Substitute(char letter) {
    if (letter == 'w') return Texture2D::White().get();
    // Every letter other than w and b ends at clear. Both textures are made at first need and kept
    // as long as the drawing.
    std::shared_ptr<Texture2D>& texture = letter == 'b' ? f_black : f_clear;
    if (texture == nullptr) {
      texture = std::make_shared<Texture2D>(1, 1);
      texture->SetPixel(0, 0, letter == 'b' ? Color::Black() : Color::Clear());
    }
    return texture.get();
  }

  // Brings the device's copy up to the texture's version and returns it. An unchanged texture
  // costs only the comparison; one from another back end starts anew.
  GlTexture& Upload(Texture2D& texture) {
    auto* device = static_cast<GlTexture*>(texture.device.get());
    if (device == nullptr || device->backEnd != f_number) {
      texture.device = std::make_unique<GlTexture>(f_number, f_garbage);
      device = static_cast<GlTexture*>(texture.device.get());
    }
    if (device->version == texture.version()) return *device;
    device->version = texture.version();
    Texture2D::Rows rows = texture.TakeChangedRows();
    const int width = texture.width(), height = texture.height();
    // One byte a pixel is how much of it is covered, as in letters.
    const bool letters = texture.bytesPerPixel() == 1;
    const GLenum format = letters ? GL_RED : GL_RGBA;
    const std::span<const uint8_t> bytes = std::as_const(texture).bytes();
    const uint8_t* pixels = bytes.data();
    // Works on a copy, so the texture's own bytes keep the colours they were given.
    if (texture.format() == TextureFormat::RGBA32 && !texture.colorsSpread) {
      f_pixels.assign(bytes.begin(), bytes.end());
      SpreadColors(f_pixels, width, height);
      pixels = f_pixels.data();
    }
    glActiveTexture(GL_TEXTURE0 + SPARE_UNIT);
    // Uploads go through a unit of their own, so that textures already bound for the next draw
    // stay where they are.
    glBindTexture(GL_TEXTURE_2D, f_bound[SPARE_UNIT] = device->id);
    // Rows follow each other without gaps. By default GL would expect a row of 5 single bytes to
    // take up 8.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (device->width != width || device->height != height || device->bytesPerPixel != texture.bytesPerPixel()) {
      device->width = width, device->height = height, device->bytesPerPixel = texture.bytesPerPixel();
      glTexImage2D(GL_TEXTURE_2D, 0, letters ? GL_R8 : GL_RGBA8, width, height, 0, format, GL_UNSIGNED_BYTE, pixels);
      // Makes single bytes read as white with the byte as alpha, so that the same shaders serve
      // both kinds.
      const GLint swizzles[] = {letters ? GL_ONE : GL_RED, letters ? GL_ONE : GL_GREEN, letters ? GL_ONE : GL_BLUE,
                                letters ? GL_RED : GL_ALPHA};
      for (GLenum i = 0; i < 4; ++i) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R + i, swizzles[i]);
      device->filter = -1;
    } else {
      // An end of 0 names no rows, and then all are sent.
      if (rows.end == 0) rows = {0, height};
      rows = {std::max(rows.first, 0), std::min(rows.end, height)};
      // Only the changed rows travel: for rows 10 to 20 of a texture 256 wide with four bytes a
      // pixel, reading starts at byte 10240.
      if (rows.end > rows.first)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.first, width, rows.end - rows.first, format, GL_UNSIGNED_BYTE,
                        pixels + static_cast<size_t>(rows.first) * width * texture.bytesPerPixel());
    }
    // The smaller levels are made from the largest and would show the old picture otherwise.
    if (texture.mipMaps) glGenerateMipmap(GL_TEXTURE_2D);
    // Comes last, as `pixels` may point into these very bytes.
    texture.DropBytes();
    return *device;
  }

  // Builds the texture and the frames for the given settings. Storage made this way cannot change
  // its size, which is why Create replaces a target that no longer fits.
  std::unique_ptr<GlTarget> MakeTarget(const RenderTexture& t) {
    auto target = std::make_unique<GlTarget>(f_number, f_garbage);
    target->width = t.width(), target->height = t.height(), target->depthBits = t.depth;
    target->antiAliasing = t.antiAliasing, target->format = t.format;
    GLenum format = GL_RGBA8;
    if (t.format == RenderTextureFormat::ARGBHalf && f_abilities.halfFloat) format = GL_RGBA16F;
    if (t.format == RenderTextureFormat::RGB565) format = GL_RGB565;
    if (t.format == RenderTextureFormat::R8) format = GL_R8;
    if (t.format == RenderTextureFormat::Depth) format = GL_DEPTH_COMPONENT24;
    glGenTextures(1, &target->texture);
    glActiveTexture(GL_TEXTURE0 + SPARE_UNIT);
    glBindTexture(GL_TEXTURE_2D, f_bound[SPARE_UNIT] = target->texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, format, t.width(), t.height());
    glGenFramebuffers(1, &target->frame);
    glBindFramebuffer(GL_FRAMEBUFFER, target->frame);
    if (t.format == RenderTextureFormat::Depth) {
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, target->texture, 0);
      // Read by comparing, smoothly between its pixels.
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
      for (const GLenum way : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, way, GL_LINEAR);
      for (const GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, way, GL_CLAMP_TO_EDGE);
      return target;
    }
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target->texture, 0);
    const int samples = std::min(t.antiAliasing, f_mostSamples);
    // Attaches to whichever frame is bound at the time: the sampled one if there is one, else the
    // plain one. Colour and depth get the same number of samples, which a frame needs to be
    // complete.
    const auto store = [&](GLuint& name, GLenum kind, GLenum attachment) {
      glGenRenderbuffers(1, &name);
      glBindRenderbuffer(GL_RENDERBUFFER, name);
      if (samples > 1)
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, kind, t.width(), t.height());
      else
        glRenderbufferStorage(GL_RENDERBUFFER, kind, t.width(), t.height());
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, name);
    };
    if (samples > 1) {
      glGenFramebuffers(1, &target->sampledFrame);
      glBindFramebuffer(GL_FRAMEBUFFER, target->sampledFrame);
      store(target->sampledColor, format, GL_COLOR_ATTACHMENT0);
    }
    if (t.depth > 0) store(target->depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    // Returns to the current target, unless that is the one being made or has no device here yet;
    // then there is no frame to return to, and the caller binds the new one.
    if (f_target->device != nullptr && f_target->device->backEnd == f_number && f_target != &t)
      glBindFramebuffer(GL_FRAMEBUFFER, Target(*f_target).drawFrame());
    return target;
  }

  // Merges the samples into the texture that others read. The flag is taken back for targets
  // without samples too, where there is nothing to do.
  void Resolve(RenderTexture& texture) {
    GlTarget& target = Target(texture);
    if (!std::exchange(target.unresolved, false) || target.sampledFrame == 0) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.sampledFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.frame);
    // Copying between frames obeys the scissor as well.
    glDisable(GL_SCISSOR_TEST);
    // Both rectangles are the same because samples cannot be merged and scaled in one step.
    glBlitFramebuffer(0, 0, target.width, target.height, 0, 0, target.width, target.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, Target(*f_target).drawFrame());
  }

  // Corners

  void MakeQuadArray() {
    glGenVertexArrays(1, &f_quadArray);
    glGenBuffers(1, &f_quadBuffer);
    glBindVertexArray(f_quadArray);
    glBindBuffer(GL_ARRAY_BUFFER, f_quadBuffer);
    const auto point = [](GLuint place, GLint count, GLenum type, bool normalized, size_t stride, size_t offset) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place, count, type, normalized, GLsizei(stride), reinterpret_cast<void*>(offset));
    };
    point(PlacePosition, 3, GL_FLOAT, false, sizeof(QuadVertex), offsetof(QuadVertex, position));
    point(PlaceUV, 2, GL_FLOAT, false, sizeof(QuadVertex), offsetof(QuadVertex, uv));
    // Colour bytes arrive as 0 to 1, the slot bytes below as the numbers they are.
    point(PlaceColor, 4, GL_UNSIGNED_BYTE, true, sizeof(QuadVertex), offsetof(QuadVertex, color));
    point(PlaceSlot, 2, GL_UNSIGNED_BYTE, false, sizeof(QuadVertex), offsetof(QuadVertex, slot));
    GLuint indices;
    glGenBuffers(1, &indices);
    // Bound while f_quadArray is, so the array keeps it and its name need not be stored.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);

    // Position and texture place of each corner, 16 bytes together, in the order of a triangle
    // strip: lower left, upper left, lower right, upper right.
    constexpr float CORNERS[] = {-1, -1, 0, 0, -1, 1, 0, 1, 1, -1, 1, 0, 1, 1, 1, 1};
    GLuint corners;
    glGenVertexArrays(1, &f_copyArray);
    glGenBuffers(1, &corners);
    glBindVertexArray(f_copyArray);
    glBindBuffer(GL_ARRAY_BUFFER, corners);
    glBufferData(GL_ARRAY_BUFFER, sizeof CORNERS, CORNERS, GL_STATIC_DRAW);
    point(PlacePosition, 2, GL_FLOAT, false, 16, 0);
    point(PlaceUV, 2, GL_FLOAT, false, 16, 8);
  }

  // Like the upload of textures, but always whole: corners and indices are sent anew whenever the
  // version has moved.
  GlMesh& Upload(Mesh& mesh) {
    auto* device = static_cast<GlMesh*>(mesh.device.get());
    if (device == nullptr || device->backEnd != f_number) {
      mesh.device = std::make_unique<GlMesh>(f_number, f_garbage);
      device = static_cast<GlMesh*>(mesh.device.get());
    }
    if (device->version == mesh.version()) return *device;
    device->version = mesh.version();
    const size_t count = mesh.vertices.size();
    f_corners.resize(count);
    for (size_t i = 0; i < count; ++i) {
      MeshCorner& corner = f_corners[i];
      corner.position = mesh.vertices[i];
      // Lists shorter than the vertices are filled up, with a normal toward -z, texture place 0, 0
      // and white, so each corner is complete.
      corner.normal = i < mesh.normals.size() ? mesh.normals[i] : Vector3{0, 0, -1};
      corner.uv = i < mesh.uv.size() ? mesh.uv[i] : Vector2();
      corner.color = i < mesh.colors.size() ? PackColor(mesh.colors[i]) : 0xFFFFFFFF;
    }
    // Triangles of wrong content must not reach beyond the corners.
    f_indices = mesh.triangles;
    // In a mesh of 4 corners an index of 7 becomes 0. `mesh.triangles` itself stays as it is.
    for (uint32_t& index : f_indices)
      if (index >= count) index = 0;
    // The array has to be bound before the index buffer, because it records which one belongs to
    // it.
    glBindVertexArray(device->array);
    glBindBuffer(GL_ARRAY_BUFFER, device->buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count * sizeof(MeshCorner)), f_corners.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device->buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(f_indices.size() * 4), f_indices.data(), GL_STATIC_DRAW);
    const auto point = [](GLuint place, GLint size, GLenum type, size_t offset) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place, size, type, type == GL_UNSIGNED_BYTE, sizeof(MeshCorner), reinterpret_cast<void*>(offset));
    };
    point(PlacePosition, 3, GL_FLOAT, offsetof(MeshCorner, position));
    point(PlaceNormal, 3, GL_FLOAT, offsetof(MeshCorner, normal));
    point(PlaceUV, 2, GL_FLOAT, offsetof(MeshCorner, uv));
    point(PlaceColor, 4, GL_UNSIGNED_BYTE, offsetof(MeshCorner, color));
    return *device;
  }

  SDL_Window* f_window;
  SDL_GLContext f_context;
  std::string f_deviceName;
  GLint f_mostSamples = 1;
  GarbagePtr f_garbage = std::make_shared<Garbage>();
  // Must stay below f_garbage: members are built in the order of their declaration, and this one
  // takes the list.
  GlPrograms f_programs{f_number, f_garbage};

  GLuint f_viewBlock = 0, f_lightBlock = 0, f_instances = 0;
  GLuint f_quadArray = 0, f_quadBuffer = 0, f_copyArray = 0;
  GLuint f_quadProgram = 0, f_singleProgram = 0, f_copyProgram = 0;
  size_t f_indexedQuads = 0;
  std::vector<ObjectRows> f_rows;
  std::vector<MeshCorner> f_corners;
  std::vector<uint32_t> f_indices;
  // The light block as last sent, and room for spreading colours that is used again from upload to
  // upload.
  std::vector<uint8_t> f_lights, f_pixels;
  std::shared_ptr<Texture2D> f_black, f_clear;

  // The texture name on each unit, 0 where nothing is known.
  std::array<GLuint, SPARE_UNIT + 1> f_bound{};
  // These begin with the values of a new GL context, so the first comparison is already right.
  BlendMode f_blend = BlendMode::Off;
  CullMode f_cull = CullMode::Off;
  bool f_depthTest = false, f_depthWrite = true, f_masked = false, f_copying = false, f_shadowless = false, f_pictured = false;
  GLenum f_depthCompare = GL_LESS;
};

/// The picture's size, or less of the same shape where the desktop has no room for it.
SDL_Point FitDesktop(const WindowSettings& settings) {
  constexpr int TITLE_BAR = 48, BORDERS = 16;
  SDL_Rect room;
  // Hidden windows need no room, and if the desktop does not tell its size the wish is taken as it
  // is.
  if (settings.offscreen || SDL_GetDisplayUsableBounds(0, &room) != 0) return {settings.width, settings.height};
  // The tighter side decides, and nothing is enlarged. For 1920x1080 in a room of 1366x588, the
  // height allows 540 / 1080 = 0.5, which gives 960x540.
  const double scale = std::min({1.0, static_cast<double>(std::max(room.w - BORDERS, 1)) / settings.width,
                                 static_cast<double>(std::max(room.h - TITLE_BAR, 1)) / settings.height});
  return {std::max(static_cast<int>(settings.width * scale), 1), std::max(static_cast<int>(settings.height * scale), 1)};
}

}  // namespace

// Opens the window with its context and hands both to the drawing. If a step fails, it tells which
// one on the error stream and returns null.
std::unique_ptr<Drawing> MakeDrawing(const WindowSettings& settings) {
  const auto fail = [](const char* step) {
    std::cerr << step << ": " << SDL_GetError() << std::endl;
    return nullptr;
  };
  if (settings.offscreen) {
    // Has to be set before the video system starts, which is when the driver is chosen.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // The software renderer's helpers may write into memory that the main thread has given back already, and at the
    // program's end the search for leaks stumbles over them. Only a window needs the work spread over all processors, and
    // whoever measures what it would do.
    setenv("LP_NUM_THREADS", "0", 0);
  }
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return fail("No display");
  // Without a display there are drivers that take every window and show none.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if (!settings.offscreen && (driver == "offscreen" || driver == "dummy")) {
    std::cerr << "No display to open a window on. ./run --headless plays without one; add --screenshot FILE to see something."
              << std::endl;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  // These count for contexts and windows made later, so they come before both.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  // The window only receives finished pictures; depth lives in the targets.
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  // The driver stays loaded from one window to the next; it does not give back all it took.
  static const bool loaded = SDL_GL_LoadLibrary(nullptr) == 0;
  if (!loaded) return fail("No graphics driver");
  const SDL_Point size = FitDesktop(settings);
  SDL_Window* window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                        SDL_WINDOW_OPENGL | (settings.offscreen ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE));
  SDL_GLContext context = window != nullptr ? SDL_GL_CreateContext(window) : nullptr;
  if (context == nullptr) {
    // Told before the window is destroyed, while SDL still holds the error of the step that
    // failed.
    fail("No window to draw in");
    if (window != nullptr) SDL_DestroyWindow(window);
    return nullptr;
  }
  // A shown window waits for the display's refresh, a hidden one runs as fast as it can.
  SDL_GL_SetSwapInterval(settings.offscreen ? 0 : 1);
  // With `exact` the picture keeps the size asked for even if the window had to be smaller, and
  // Present scales it down.
  const SDL_Point picture = settings.exact ? SDL_Point{settings.width, settings.height} : size;
  return std::make_unique<GlDrawing>(picture, settings.antiAliasing, window, context);
}

}  // namespace engine
