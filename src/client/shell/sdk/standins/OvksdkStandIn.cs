using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>
/// Replaces the platform's native library, with the same exported functions. Players log in as guests and can change or link their account;
/// the customer service answers every question. Like the real library, it reports results on its own threads.
/// </summary>
static unsafe class OvksdkStandIn
{
    /// <summary>Key under which the guest account is stored.</summary>
    const string AccountKey = "standInAccount";

    /// <summary>Key under which the id of this device is stored.</summary>
    const string DeviceKey = "standInDevice";

    /// <summary>Seconds until a login is confirmed.</summary>
    const double CheckTime = 0.3;

    /// <summary>Seconds until the customer service answers a question.</summary>
    const double AnswerTime = 2;

    /// <summary>Writes the reported events to a file.</summary>
    static readonly EventLogFile events = new();

    /// <summary>
    /// Native copies of the texts that were returned to the client. The client does not free them, so each is created only once.
    /// </summary>
    static readonly Dictionary<string, nint> texts = [];

    // The callbacks that the client has registered.

    static delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void> onLogin, onSwitch, onBind;
    static delegate* unmanaged[Cdecl]<int, void> onUnread;
    static delegate* unmanaged[Cdecl]<nint, void> onConfirm, onGoogleAid;

    /// <summary>True after the player has asked the customer service a question, until the answer has been shown.</summary>
    static bool hasQuestion;

    /// <summary>In a build for phones, stores the margin of a simulated notch at the upper edge of the screen.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKStart()
    {
        if (MovrinSDKUtil.IsPC()) KeyValueStore.Remove("barRect");
        else KeyValueStore.Set("barRect", """{ "left": 0, "right": 0, "top": 90, "bottom": 0 }""");
    }

    /// <summary>Logs in as a guest. Does nothing on a desktop, where the game's login panel asks for the account.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKLogin()
    {
        if (!MovrinSDKUtil.IsPC()) ReportAccount(onLogin, OVKSDK.kOVKLoginTypeModelGuest, GetOrCreate(AccountKey, NewAccount));
    }

    /// <summary>Asks the player whether to link the account to an e-mail address, or to change to a new guest account.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKSwitchOrBind() => PlatformDialogStandIn.Show("PlatformAccount", "PlatformAccountText",
        right: "PlatformLink", onRight: static () => ReportAccount(onBind, OVKSDK.kOVKLoginTypeModelEmail, CurrentAccount),
        left: "PlatformSwitch", onLeft: static () =>
        {
            KeyValueStore.Remove(AccountKey);
            ReportAccount(onSwitch, OVKSDK.kOVKLoginTypeModelGuest, GetOrCreate(AccountKey, NewAccount));
        });

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKStartTermsV2ViewOk() =>
        PlatformDialogStandIn.Show("PlatformTerms", "PlatformTermsText", right: "Ok", onRight: static () => { });

    /// <summary>Shows the terms of service, and reports whether the player has accepted them.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKStartTermsV2ViewConfirm() => PlatformDialogStandIn.Show("PlatformTerms", "PlatformTermsText",
        right: "PlatformAccept", onRight: static () => CallLater(delay: 0, static () => onConfirm(CreateResult(isSuccess: true))),
        left: "Quit", onLeft: static () => CallLater(delay: 0, static () => onConfirm(CreateResult(isSuccess: false))), mustAnswer: true);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKGetGoogleAid() => CallLater(delay: 0, static () => onGoogleAid(0));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKVisitWeb(nint url) => App.OpenUrl(Marshal.PtrToStringUTF8(url)!);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKCustomerServiceFAQ(nint dataJsonStr, nint tags, int tagLength) => ShowService();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKCustomerServiceConversation(nint dataJsonStr, nint tags, int tagLength) => ShowService();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReport(nint name, nint token, nint args, int argLength) => WriteEvent(name, args, argLength);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReportToMovrin(nint name, nint args, int argLength) => WriteEvent(name, args, argLength);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetToken() => 0;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetPackageName() => NativeText(App.Identifier);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetIdfa() => 0;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetAndroidId() => NativeText(GetOrCreate(DeviceKey, static () => Guid.NewGuid().ToString("N")));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetOSType() => NativeText(App.Platform.ToString());

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetOSVersion() => NativeText(Device.OperatingSystem);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetAppVersion() => NativeText(MainLoop.Instance?.ossAppVersion ?? "");

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetDeviceModel() => NativeText(Device.Model);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetGameId() => NativeText("trelm");

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetChannelId() => NativeText("sample");

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetAppId() => NativeText("trelm-sample");

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterLoginCallback(nint callback) => onLogin = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)callback;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterSwitchCallback(nint callback) => onSwitch = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)callback;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterBindCallback(nint callback) => onBind = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)callback;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterCSUnreadMsgCallback(nint callback) => onUnread = (delegate* unmanaged[Cdecl]<int, void>)callback;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterGoogleAidRequestCallback(nint callback) => onGoogleAid = (delegate* unmanaged[Cdecl]<nint, void>)callback;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterUserConfirmCallback(nint callback) => onConfirm = (delegate* unmanaged[Cdecl]<nint, void>)callback;

    // The stand-in never raises these events, so it ignores their callbacks.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterRegionCallback(nint callback) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterIdentifyCallback(nint callback) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterLanchUrlCallback(nint callback) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterFbAppInviteCallback(nint callback) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterFbFriendsCallback(nint callback) { }

    /// <summary>
    /// Shows the dialog of the customer service. The player can ask a question, and after a while the number of unread messages becomes 1.
    /// The next visit shows the answer and sets the number back to 0.
    /// </summary>
    static void ShowService()
    {
        PlatformDialogStandIn.Show("CallService", hasQuestion ? "PlatformAnswer" : "PlatformHelp",
            right: "PlatformAsk", onRight: static () =>
            {
                hasQuestion = true;
                CallLater(AnswerTime, static () => onUnread(1));
            },
            left: "PlatformClose");
        if (hasQuestion) CallLater(delay: 0, static () => onUnread(0));
        hasQuestion = false;
    }

    /// <summary>Reports the player's account to one of the client's callbacks, as a successful result with a new login token.</summary>
    static void ReportAccount(delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void> callback, OVKLoginTypeModel type, string account)
    {
        CallLater(CheckTime, () =>
        {
            using var copies = new NativeTexts();
            callback(CreateResult(isSuccess: true), CopyRecord(type), copies.Copy(account), copies.Copy(Guid.NewGuid().ToString("N")));
        });
    }

    /// <summary>Runs an action on another thread, after a delay in seconds.</summary>
    static void CallLater(double delay, Action action) =>
        Task.Delay(TimeSpan.FromSeconds(delay)).ContinueWith(_ => action(), TaskScheduler.Default);

    /// <summary>Creates the record that tells the client whether a request was successful or cancelled. The client frees it.</summary>
    static nint CreateResult(bool isSuccess)
    {
        var success = isSuccess ? (byte)1 : (byte)0;
        var code = isSuccess ? OVKErrorCode.kOVKErrorCodeSuccess : OVKErrorCode.kOVKErrorCodeCancel;
        return CopyRecord(new OVKError(success, code, null));
    }

    /// <summary>Copies a record to native memory. The client frees it.</summary>
    static nint CopyRecord<T>(T record) where T : struct
    {
        var block = (nint)NativeMemory.Alloc((nuint)Marshal.SizeOf<T>());
        Marshal.StructureToPtr(record, block, fDeleteOld: false);
        return block;
    }

    /// <summary>Returns the native copy of a text. The client must not free it.</summary>
    static nint NativeText(string text)
    {
        if (texts.TryGetValue(text, out var known)) return known;
        var copy = Marshal.StringToCoTaskMemUTF8(text);
        texts.Add(text, copy);
        return copy;
    }

    /// <summary>The account that is logged in: on a desktop the one from the login panel, else the stored guest account.</summary>
    static string CurrentAccount
    {
        get
        {
            var account = MainLoop.Instance?.appUid;
            return string.IsNullOrEmpty(account) ? GetOrCreate(AccountKey, NewAccount) : account;
        }
    }

    static string NewAccount() => $"Guest{Random.Shared.Next(100_000, 1_000_000)}";

    /// <summary>Returns a stored value, and creates it on first use.</summary>
    static string GetOrCreate(string key, Func<string> create)
    {
        if (!KeyValueStore.Has(key)) KeyValueStore.Set(key, create());
        return KeyValueStore.GetText(key);
    }

    /// <summary>Writes a reported event to the file. All texts are in native memory.</summary>
    static void WriteEvent(nint name, nint args, int count)
    {
        var arguments = new string[count];
        for (var i = 0; i < count; i++)
        {
            var text = Marshal.ReadIntPtr(args, i * nint.Size);
            arguments[i] = Marshal.PtrToStringUTF8(text) ?? "";
        }
        events.Report(Marshal.PtrToStringUTF8(name) ?? "", arguments);
    }
}
