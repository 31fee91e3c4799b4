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
    const string AccountKey = "standInAccount", DeviceKey = "standInDevice";

    /// <summary>Seconds until a login is confirmed, and until the customer service answers a question.</summary>
    const double CheckTime = 0.3, AnswerTime = 2;

    static readonly EventLogFile events = new();

    /// <summary>
    /// Native copies of the texts that were returned to the client. The client does not free them, so each is created only once.
    /// </summary>
    static readonly Dictionary<string, nint> texts = [];

    static delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void> onLogin, onSwitch, onBind;
    static delegate* unmanaged[Cdecl]<int, void> onUnread;
    static delegate* unmanaged[Cdecl]<nint, void> onConfirm, onGoogleAid;
    static bool isAnswered;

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
        if (!MovrinSDKUtil.IsPC()) Tell(onLogin, OVKSDK.kOVKLoginTypeModelGuest, Kept(AccountKey, NewAccount));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKSwitchOrBind() => PlatformDialogStandIn.Show("PlatformAccount", "PlatformAccountText",
        "PlatformLink", static () => Tell(onBind, OVKSDK.kOVKLoginTypeModelEmail, CurrentAccount),
        "PlatformSwitch", static () =>
        {
            KeyValueStore.Remove(AccountKey);
            Tell(onSwitch, OVKSDK.kOVKLoginTypeModelGuest, Kept(AccountKey, NewAccount));
        });

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKStartTermsV2ViewOk() => PlatformDialogStandIn.Show("PlatformTerms", "PlatformTermsText", "Ok", static () => { });

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKStartTermsV2ViewConfirm() => PlatformDialogStandIn.Show("PlatformTerms", "PlatformTermsText",
        "PlatformAccept", static () => Report(0, static () => onConfirm(Error(true))),
        "Quit", static () => Report(0, static () => onConfirm(Error(false))), mustAnswer: true);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKGetGoogleAid() => Report(0, static () => onGoogleAid(0));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKVisitWeb(nint url) => App.OpenUrl(Marshal.PtrToStringUTF8(url)!);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKCustomerServiceFAQ(nint dataJsonStr, nint tags, int tagLength) => ShowService();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKCustomerServiceConversation(nint dataJsonStr, nint tags, int tagLength) => ShowService();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReport(nint name, nint token, nint args, int argLength) => Write(name, args, argLength);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReportToMovrin(nint name, nint args, int argLength) => Write(name, args, argLength);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetToken() => 0;
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetPackageName() => Text(App.Identifier);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetIdfa() => 0;
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetAndroidId() => Text(Kept(DeviceKey, static () => Guid.NewGuid().ToString("N")));
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetOSType() => Text(App.Platform.ToString());
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetOSVersion() => Text(Device.OperatingSystem);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetAppVersion() => Text(MainLoop.Instance?.ossAppVersion ?? "");
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetDeviceModel() => Text(Device.Model);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetGameId() => Text("trelm");
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetChannelId() => Text("sample");
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetAppId() => Text("trelm-sample");

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterLoginCallback(nint callback) => onLogin = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)callback;
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterSwitchCallback(nint callback) => onSwitch = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)callback;
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterBindCallback(nint callback) => onBind = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)callback;
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterCSUnreadMsgCallback(nint callback) => onUnread = (delegate* unmanaged[Cdecl]<int, void>)callback;
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterGoogleAidRequestCallback(nint callback) => onGoogleAid = (delegate* unmanaged[Cdecl]<nint, void>)callback;
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterUserConfirmCallback(nint callback) => onConfirm = (delegate* unmanaged[Cdecl]<nint, void>)callback;

    // The stand-in never raises these events, so it ignores their callbacks.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterRegionCallback(nint callback) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterIdentifyCallback(nint callback) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterLanchUrlCallback(nint callback) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterFbAppInviteCallback(nint callback) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterFbFriendsCallback(nint callback) { }

    static void ShowService()
    {
        PlatformDialogStandIn.Show("CallService", isAnswered ? "PlatformAnswer" : "PlatformHelp",
            "PlatformAsk", static () =>
            {
                isAnswered = true;
                Report(AnswerTime, static () => onUnread(1));
            },
            "PlatformClose");
        if (isAnswered) Report(0, static () => onUnread(0));
        isAnswered = false;
    }

    static void Tell(delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void> callback, OVKLoginTypeModel type, string account)
    {
        Report(CheckTime, () =>
        {
            using var copies = new NativeTexts();
            callback(Error(true), Record(type), copies.Copy(account), copies.Copy(Guid.NewGuid().ToString("N")));
        });
    }

    static void Report(double delay, Action call) => Task.Delay(TimeSpan.FromSeconds(delay)).ContinueWith(_ => call(), TaskScheduler.Default);

    static nint Error(bool isSuccess) =>
        Record(new OVKError(isSuccess ? (byte)1 : (byte)0, isSuccess ? OVKErrorCode.kOVKErrorCodeSuccess : OVKErrorCode.kOVKErrorCodeCancel, null));

    /// <summary>Copies a record to native memory. The client frees it.</summary>
    static nint Record<T>(T record) where T : struct
    {
        var block = (nint)NativeMemory.Alloc((nuint)Marshal.SizeOf<T>());
        Marshal.StructureToPtr(record, block, false);
        return block;
    }

    static nint Text(string text)
    {
        ref var kept = ref CollectionsMarshal.GetValueRefOrAddDefault(texts, text, out var isKnown);
        return isKnown ? kept : kept = Marshal.StringToCoTaskMemUTF8(text);
    }

    /// <summary>The account that is logged in: on a desktop the one from the login panel, else the stored guest account.</summary>
    static string CurrentAccount => MainLoop.Instance is { appUid: { Length: > 0 } account } ? account : Kept(AccountKey, NewAccount);

    static string NewAccount() => $"Guest{Random.Shared.Next(100_000, 1_000_000)}";

    static string Kept(string key, Func<string> make)
    {
        if (!KeyValueStore.Has(key)) KeyValueStore.Set(key, make());
        return KeyValueStore.GetText(key);
    }

    static void Write(nint name, nint args, int count)
    {
        var list = new string[count];
        for (var i = 0; i < count; i++) list[i] = Marshal.PtrToStringUTF8(Marshal.ReadIntPtr(args, i * nint.Size)) ?? "";
        events.Report(Marshal.PtrToStringUTF8(name) ?? "", list);
    }
}
