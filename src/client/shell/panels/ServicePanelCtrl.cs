using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>The button that opens the customer service. A red dot on it shows that there are unread messages.</summary>
public sealed class ServicePanelCtrl : Component
{
    /// <summary>Seconds between two updates of the account and of the red dot.</summary>
    const float RefreshInterval = 0.5f;

    public GameObject? serviceBtn, redHintObj;
    public UILabel? userInfo, btnLabel;

    float lastCheckTime;

    public void OnInit()
    {
        if (serviceBtn.IsAlive()) UIEventListener.Get(serviceBtn).onClick = OnClickCallService;
        ShowUser();
        if (btnLabel.IsAlive() && VersionUpdateLanguage.Current?.GetString("CallService") is { Length: > 0 } text) btnLabel.text = text;
    }

    public void SetActive(bool isShow)
    {
        Object.SetActive(isShow);
        if (isShow) ShowUser();
    }

    public void OnClickCallService(GameObject? obj)
    {
        // The client only passes this tag on to the platform's library.
        LuaAssistantMovrinSDKUtil.ShowCustomerServiceFAQ(inAttrs: null, inTags: "EnterGameYes");
        MovrinSDKUtil.ClearUnreadMsgCount();
    }

    protected override void OnCreated() => OnInit();

    /// <summary>Updates the account, and the red dot that marks unread messages, twice per second.</summary>
    protected override void OnFrame()
    {
        if (Clock.GameTime - lastCheckTime <= RefreshInterval) return;
        lastCheckTime = Clock.GameTime;
        ShowUser();
        if (redHintObj.IsAlive()) redHintObj.SetActive(MovrinSDKUtil.GetUnreadMsgCount() > 0);
    }

    /// <summary>Shows the ids of the game, the platform and the account, which the customer service asks for.</summary>
    void ShowUser()
    {
        if (!userInfo.IsAlive()) return;
        var appId = LuaAssistantMovrinSDKUtil.GetAppId();
        var platform = LuaAssistantCommonUtil.GetPlatformTypeValue();
        var account = LuaAssistantCommonUtil.GetAppUid();
        userInfo.text = $"{appId}_{platform}_{account}";
    }
}
