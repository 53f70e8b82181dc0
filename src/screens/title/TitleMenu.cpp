/*
 * Offers the title's side menu and runs the maintenance of downloaded content. Each button opens a
 * child menu after the header has been moved out of the way, and the child's exit brings the
 * header back. Three of the buttons first ask a yes-or-no question, kept in f_question, and the
 * work starts in OnChildMenuExited once the answer is Yes. Deleting and repairing both forget the
 * stored asset state and then request the asset list again.
 */
#include "screens/title/TitleMenu.h"

#include "assets/AssetBundleManager.h"
#include "assets/AssetListSaveData.h"
#include "assets/ResourceLoader.h"
#include "backend/requests/StoreRequests.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "screens/home/Config.h"
#include "screens/news/Information.h"
#include "screens/news/WebGuides.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_title_menu";
constexpr std::string_view BUTTON_INFORMATION = "button_box_01", BUTTON_CONTACT = "button_box_02",
                           BUTTON_CONFIG = "button_box_05", BUTTON_DELETE = "button_box_03", BUTTON_RECOVER = "button_box_04",
                           BUTTON_REPAIR = "button_box_06", BUTTON_CLOSE = "button_close";
}  // namespace

void TitleMenu::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("TitleMenu");
}

void TitleMenu::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void TitleMenu::OnMenuSpriteSet() {
  f_sprite = SetData({LAYOUT}).front();
  Open();
}

void TitleMenu::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  EnableButton();
}

void TitleMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A second press while a child is open would stack another one on top.
  if (GetNumChildMenus() > 0) return;
  if (buttonName == BUTTON_INFORMATION) {
    EvacuateHeaderMenu();
    CreateChildMenu(AddTask(MakeTask<Information>(Information::Mode::Normal, Information::Type::Title)), CHILD_MENU_INFORMATION);
  }
  if (buttonName == BUTTON_CONTACT) {
    EvacuateHeaderMenu();
    CreateChildMenu(AddTask(MakeTask<ContactUs>()), CHILD_MENU_CONTACT);
  }
  if (buttonName == BUTTON_CONFIG) {
    EvacuateHeaderMenu();
    CreateChildMenu(AddTask(MakeTask<Config>()), CHILD_MENU_CONFIG)->ChangeMenuType(MenuType::FrontSubScreen);
  }
  if (buttonName == BUTTON_DELETE) Ask("NETWORK_ASSETBUNDLE_DELETE_CONFIRM", CHILD_MENU_DELETE_CONFIRM);
  if (buttonName == BUTTON_RECOVER) Ask("TITLE_SHOP_ITEM_RECOVER_DIALOG", CHILD_MENU_SHOP_ITEM_RECOVER);
  if (buttonName == BUTTON_REPAIR) Ask("NETWORK_ASSETBUNDLE_REPAIR_CONFIRM", CHILD_MENU_REPAIR_CONFIRM);
  if (buttonName == BUTTON_CLOSE) Close();
}

void TitleMenu::Ask(std::string_view textID, int32_t childMenuNo) {
  EvacuateHeaderMenu();
  // Kept because the answer is read only after the dialog's exit.
  f_question = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText(textID, true))), childMenuNo);
}

void TitleMenu::Tell(std::string_view textID) {
  EvacuateHeaderMenu();
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textID, true))), CHILD_MENU_RESULT);
}

void TitleMenu::OnChildMenuExited(int32_t childMenuNo) {
  // Undoes EvacuateHeaderMenu for whichever child has gone. Tell moves the header away again if a
  // result follows.
  RevertOtherMenuSprite();
  const bool asked = childMenuNo == CHILD_MENU_DELETE_CONFIRM || childMenuNo == CHILD_MENU_REPAIR_CONFIRM ||
                     childMenuNo == CHILD_MENU_SHOP_ITEM_RECOVER;
  // `asked` is tested first, since f_question belongs to the three questions only and may be empty
  // or outdated for other children.
  if (!asked || static_cast<Dialog*>(f_question.get())->GetSelectedButton() != Dialog::Button::Yes) return;
  if (childMenuNo == CHILD_MENU_SHOP_ITEM_RECOVER) {
    using Network::Connector::ShopItemRecover;
    // It tells by itself what came of it.
    return ConnectServer(Network::MakeRequest<ShopItemRecover>(ShopItemRecover::Type::ForcedRecovery), {});
  }
  ForgetAssetState();
  // A repair deletes nothing here. Clearing the records is the whole step, so its message need not
  // wait for a result.
  if (childMenuNo == CHILD_MENU_REPAIR_CONFIRM) {
    Tell("NETWORK_ASSETBUNDLE_REPAIR_SUCCESS");
  } else {
    // The menu can be gone by the time the deletion ends; the reference is therefore checked
    // before telling the result.
    Work().assetBundle->AssetBundleDeleteAll([self = engine::Ref<TitleMenu>(this)](bool success) {
      if (self) self->Tell(success ? "NETWORK_ASSETBUNDLE_DELETE_SUCCESS" : "NETWORK_ASSETBUNDLE_DELETE_FAILED");
    });
  }
  // Has to follow ForgetAssetState, as a list compared with the old revisions would not look at
  // every file.
  Work().assetBundle->AssetListUpdateAsync();
}

void TitleMenu::ForgetAssetState() {
  AssetBundleManager::assetCheckRevision().clear();
  Work().assetListSaveData->assetData.downloadAssetRevision.clear();
  // Whoever asks for a repair gets another try at these, too.
  Work().assetListSaveData->assetData.unreadable.clear();
  // Written at once, so that the cleared records also hold after the game is closed.
  Work().assetListSaveData->Save(true);
}

void TitleMenu::OnBackKey() {
  // Works the close button in the player's place, so that key and touch share one way out.
  if (CanMenuTouch() && GetNumChildMenus() == 0) f_sprite->SetButtonStatus(ButtonStatus::Decided, BUTTON_CLOSE);
}

}  // namespace Orvane
