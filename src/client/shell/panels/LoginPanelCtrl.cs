using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// The login panel of desktop builds, with an account, a login for developers and a list of servers. On a phone its controls are hidden,
/// because the platform's library handles the login there.
/// </summary>
public sealed class LoginPanelCtrl : UILuaBase
{
    /// <summary>Key of the saved account.</summary>
    const string AccountKey = "PlayerAccount";

    /// <summary>Key under which the scripts save the name of the chosen server.</summary>
    const string ServerKey = "serverName";

    const string NoServer = "select server";
    const string ClickSound = "event:/UI/UI_click_normal";

    /// <summary>Path of the panel's controls below the panel's object.</summary>
    const string FormPath = "CenterAnchor/RootNode/";

    UILabel? _inputText, serverName;
    TextField? accountInput, _passcodeInput;
    GameObject? _inputRootTrans, _inputCodeRootTrans, _loginBtnTrans, _gmLoingBtnTrans, _selectServerTrans;

    /// <summary>The account that was in the input field when a login button was clicked, or empty before the first click.</summary>
    string _userName = "";

    /// <summary>The passcode of the last login. No login uses it; it is only saved and loaded again.</summary>
    string _passcode = "";

    /// <summary>The running or finished download of the server list, or null before the first one.</summary>
    Routine? serverListRequest;

    /// <summary>Base address of the list of developer servers. The file name is always "serverlist.txt".</summary>
    public static string ServerListRoot { get => field ?? VersionConst.BackdoorRootUrl; set; }

    /// <summary>
    /// The account in the input field. The label is used only without such a field, because it contains just the visible part.
    /// </summary>
    string Account
    {
        get => (accountInput?.value ?? _inputText?.text ?? "").Trim();
        set
        {
            if (accountInput.IsAlive()) accountInput.value = value;
            else if (_inputText.IsAlive()) _inputText.text = value;
        }
    }

    string Passcode
    {
        get => _passcodeInput?.value ?? "";
        set
        {
            if (_passcodeInput.IsAlive()) _passcodeInput.value = value;
        }
    }

    /// <summary>
    /// Finds the controls and sets what the buttons do. On a phone, the controls are hidden, because the platform's library handles the
    /// login there.
    /// </summary>
    public override void OnInit()
    {
        _inputText = GetControl<UILabel>(FormPath + "InputBg/InputArea/contents");
        accountInput = _inputText?.Object.GetAbove<TextField>();
        _passcodeInput = GetControl<TextField>(FormPath + "InputCode/InputArea");
        serverName = GetControl<UILabel>(FormPath + "SelectServer/serverName");
        _inputRootTrans = FindGameObject(FormPath + "InputBg");
        _inputCodeRootTrans = FindGameObject(FormPath + "InputCode");
        _loginBtnTrans = FindGameObject(FormPath + "LoginBtn");
        _gmLoingBtnTrans = FindGameObject(FormPath + "GMLoginBtn");
        _selectServerTrans = FindGameObject(FormPath + "SelectServer");

        ReadOnlySpan<GameObject?> desktopControls = [_inputRootTrans, _loginBtnTrans, _gmLoingBtnTrans, _selectServerTrans];
        foreach (var control in desktopControls)
            if (control.IsAlive()) control.SetActive(MovrinSDKUtil.IsPC());
        // No login uses the passcode, so hide its input field in all builds, even where the controls above are visible.
        if (_inputCodeRootTrans.IsAlive()) _inputCodeRootTrans.SetActive(false);
        Passcode = "";
        Account = "";
        if (accountInput.IsAlive()) accountInput.onInputSubmit = OnReqLogin;
        SetClickHandler(_loginBtnTrans, OnReqLogin);
        SetClickHandler(_gmLoingBtnTrans, OnReqGMLogin);
        SetClickHandler(_selectServerTrans, OnReqServerList);
        // Tell the scripts that this window exists. It has no script of its own, so this table is empty.
        using var table = GetLuaTable();
        CallOnInit(table);
    }

    /// <summary>Fills the input fields with the account and the server of the last login.</summary>
    public override void BeforeOpen(Action doOpen)
    {
        // Load the saved account only into empty fields: after a visit to the server list, they still contain the player's input.
        if (Account.Length == 0)
        {
            Account = KeyValueStore.GetText(AccountKey);
            Passcode = PasscodeStore.Read();
        }
        if (serverName.IsAlive()) serverName.text = KeyValueStore.GetText(ServerKey, NoServer);
        // Forget the account of an earlier login. The next click on a login button reads the account from the input field.
        _userName = "";
        doOpen();
    }

    /// <summary>Returns an empty table, because this panel has no script of its own.</summary>
    public override LuaTable? GetLuaTable() => LuaModule.Instance?.State.NewTable();

    /// <summary>Called by the login button.</summary>
    void OnReqLogin()
    {
        if (!ReadInputs()) return;
        // This login has no token, so the account takes its place.
        MovrinSDKUtil.SetAppUidAndAddToken(appUid: _userName, appToken: _userName);
        DoLogin();
    }

    /// <summary>Called by the login button for developers.</summary>
    void OnReqGMLogin()
    {
        if (!ReadInputs()) return;
        DoGMLogin();
        KeyValueStore.Save();
    }

    /// <summary>Called by the button that opens the list of servers. Only desktop builds can choose a server.</summary>
    void OnReqServerList()
    {
        if (!MovrinSDKUtil.IsPC()) return;
        // Every response opens the server list. Stop an earlier request, or its late response would open the list over the player's choice.
        serverListRequest?.Stop();
        serverListRequest = Run(FetchServerList());
    }

    /// <summary>Passes the account to the scripts, which log in with it, and saves the input for the next start.</summary>
    void DoLogin()
    {
        if (LuaMgr.Running is not { inited: true } scripts) return;
        DebugUtil.LogD("DoLogin--------------------------------");
        LuaFunctionCallUtil.Call(scripts.LuaFuncOnPCInitOssData, AccountName);
        SaveLogin();
    }

    /// <summary>Like <see cref="DoLogin"/>, but calls the scripts' login for developers.</summary>
    void DoGMLogin()
    {
        DebugUtil.LogD("DoGMLogin--------------------------------");
        // This login has no token, so the account takes its place.
        MovrinSDKUtil.SetAppUidAndAddToken(appUid: _userName, appToken: _userName);
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnGMLogin, AccountName);
        SaveLogin();
    }

    /// <summary>The part of the input before the colon. The player can write a note after it.</summary>
    string AccountName => _userName.Split(':')[0];

    void SaveLogin()
    {
        KeyValueStore.Set(AccountKey, _userName);
        PasscodeStore.Write(_passcode);
    }

    /// <summary>
    /// Reads the input fields for a login. Returns false when the account is missing, and selects its field so that the player can enter
    /// it. Also returns false on a phone, where the platform's library handles the login instead of this panel.
    /// </summary>
    bool ReadInputs()
    {
        if (!MovrinSDKUtil.IsPC()) return false;
        AudioManager.Instance?.Play2D(ClickSound, isLoop: false, volume: 1f);
        _userName = Account;
        _passcode = Passcode;
        if (_userName.Length == 0)
        {
            if (accountInput.IsAlive()) accountInput.isSelected = true;
            return false;
        }
        // Stop a pending request for the server list, which would otherwise open over the game.
        serverListRequest?.Stop();
        return true;
    }

    static void SetClickHandler(GameObject? button, Action onClick)
    {
        if (button.IsAlive()) UIEventListener.Get(button).onClick = _ => onClick();
    }

    /// <summary>Downloads the list of developer servers and lets the scripts show it.</summary>
    static IEnumerator<Wait> FetchServerList()
    {
        using var request = new HttpRequest($"{ServerListRoot}/serverlist.txt").Send();
        yield return Wait.Until(() => request.IsDone);
        if (request.Failed)
        {
            // "The request for the server list has failed."
            DebugUtil.LogE("请求serverList失败！！   " + request.Error);
            yield break;
        }
        using var open = PanelFunction("OpenServerSelectPanel");
        LuaFunctionCallUtil.Call(open, request.Text);
    }
}
