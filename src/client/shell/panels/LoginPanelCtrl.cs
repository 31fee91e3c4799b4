using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>The login of the desktop build: an account, a developer's login and a list of servers. On a device it stays hidden.</summary>
public sealed class LoginPanelCtrl : UILuaBase
{
    const string AccountKey = "PlayerAccount", ServerKey = "serverName", NoServer = "select server";
    const string ClickSound = "event:/UI/UI_click_normal";
    const string Form = "CenterAnchor/RootNode/";

    UILabel? _inputText, serverName;
    TextField? accountInput, _passcodeInput;
    GameObject? _inputRootTrans, _inputCodeRootTrans, _loginBtnTrans, _gmLoingBtnTrans, _selectServerTrans;
    string _userName = "", _passcode = "";
    Routine? fetching;

    /// <summary>Where the list of developer servers lies; the resource is always "serverlist.txt".</summary>
    public static string ServerListRoot { get => field ?? VersionConst.BackdoorRootUrl; set; }

    /// <summary>The label shows only the part of a long account that fits.</summary>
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

    public override void OnInit()
    {
        _inputText = GetControl<UILabel>(Form + "InputBg/InputArea/contents");
        accountInput = _inputText?.Object.GetAbove<TextField>();
        _passcodeInput = GetControl<TextField>(Form + "InputCode/InputArea");
        serverName = GetControl<UILabel>(Form + "SelectServer/serverName");
        _inputRootTrans = FindGameObject(Form + "InputBg");
        _inputCodeRootTrans = FindGameObject(Form + "InputCode");
        _loginBtnTrans = FindGameObject(Form + "LoginBtn");
        _gmLoingBtnTrans = FindGameObject(Form + "GMLoginBtn");
        _selectServerTrans = FindGameObject(Form + "SelectServer");

        foreach (var control in (ReadOnlySpan<GameObject?>)[_inputRootTrans, _loginBtnTrans, _gmLoingBtnTrans, _selectServerTrans])
            if (control.IsAlive()) control.SetActive(MovrinSDKUtil.IsPC());
        if (_inputCodeRootTrans.IsAlive()) _inputCodeRootTrans.SetActive(false);
        Account = Passcode = "";
        if (accountInput.IsAlive()) accountInput.onInputSubmit = OnReqLogin;
        Bind(_loginBtnTrans, OnReqLogin);
        Bind(_gmLoingBtnTrans, OnReqGMLogin);
        Bind(_selectServerTrans, OnReqServerList);
        using var table = GetLuaTable();
        TellInit(table);
    }

    public override void BeforeOpen(Action doOpen)
    {
        // who comes back from the list of servers goes on with what was typed
        if (Account.Length == 0) (Account, Passcode) = (KeyValueStore.GetText(AccountKey), PasscodeStore.Read());
        if (serverName.IsAlive()) serverName.text = KeyValueStore.GetText(ServerKey, NoServer);
        _userName = "";
        doOpen();
    }

    /// <summary>It has no script of its own.</summary>
    public override LuaTable? GetLuaTable() => LuaModule.Instance?.State.NewTable();

    void OnReqLogin()
    {
        if (!ReadInputs()) return;
        MovrinSDKUtil.SetAppUidAndAddToken(_userName, _userName);
        DoLogin();
    }

    void OnReqGMLogin()
    {
        if (!ReadInputs()) return;
        DoGMLogin();
        KeyValueStore.Save();
    }

    void OnReqServerList()
    {
        if (!MovrinSDKUtil.IsPC()) return;
        // each answer opens the list, and a second one would come over the choice
        fetching?.Stop();
        fetching = Run(FetchServerList());
    }

    void DoLogin()
    {
        if (LuaMgr.Running is not { inited: true } scripts) return;
        DebugUtil.LogD("DoLogin--------------------------------");
        LuaFunctionCallUtil.Call(scripts.LuaFuncOnPCInitOssData, AccountName);
        Remember();
    }

    void DoGMLogin()
    {
        DebugUtil.LogD("DoGMLogin--------------------------------");
        MovrinSDKUtil.SetAppUidAndAddToken(_userName, _userName);
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnGMLogin, AccountName);
        Remember();
    }

    /// <summary>What stands before the colon; the rest is the player's own note.</summary>
    string AccountName => _userName.Split(':')[0];

    void Remember()
    {
        KeyValueStore.Set(AccountKey, _userName);
        PasscodeStore.Write(_passcode);
    }

    /// <summary>False where there is nobody to log in: the account then waits to be typed.</summary>
    bool ReadInputs()
    {
        if (!MovrinSDKUtil.IsPC()) return false;
        AudioManager.Instance?.Play2D(ClickSound, false, 1f);
        (_userName, _passcode) = (Account, Passcode);
        if (_userName.Length == 0)
        {
            if (accountInput.IsAlive()) accountInput.isSelected = true;
            return false;
        }
        // the list of servers would lie over the game
        fetching?.Stop();
        return true;
    }

    static void Bind(GameObject? button, Action onClick)
    {
        if (button.IsAlive()) UIEventListener.Get(button).onClick = _ => onClick();
    }

    static IEnumerator<Wait> FetchServerList()
    {
        using var request = new HttpRequest($"{ServerListRoot}/serverlist.txt").Send();
        yield return Wait.Until(() => request.IsDone);
        if (request.Failed)
        {
            DebugUtil.LogE("请求serverList失败！！   " + request.Error);
            yield break;
        }
        using var open = PanelFunction("OpenServerSelectPanel");
        LuaFunctionCallUtil.Call(open, request.Text);
    }
}
