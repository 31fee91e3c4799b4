using System.Runtime.CompilerServices;

namespace Trelm.Shell;

/// <summary>
/// The functions of the platform's native library: accounts, ids, customer service and event reports. Results are raised as events on the
/// main thread.
/// </summary>
public static unsafe partial class OVKSDK
{
    public static readonly OVKLoginTypeModel
        kOVKLoginTypeModelNone = new(OVKLoginTypeValue.kOVKLoginTypeNone, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelGuest = new(OVKLoginTypeValue.kOVKLoginTypeGuest, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelEmail = new(OVKLoginTypeValue.kOVKLoginTypeMovrin, OVKAuthTypeValue.kOVKAuthTypeEmail),
        kOVKLoginTypeModelPhone = new(OVKLoginTypeValue.kOVKLoginTypeMovrin, OVKAuthTypeValue.kOVKAuthTypeMobile),
        kOVKLoginTypeModelFacebook = new(OVKLoginTypeValue.kOVKLoginTypeFacebook, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelGameCenter = new(OVKLoginTypeValue.kOVKLoginTypeGameCenter, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelGooglePlus = new(OVKLoginTypeValue.kOVKLoginTypeGooglePlus, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelWechat = new(OVKLoginTypeValue.kOVKLoginTypeWechat, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelQQ = new(OVKLoginTypeValue.kOVKLoginTypeQQ, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelAuto = new(OVKLoginTypeValue.kOVKLoginTypeAuto, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelVK = new(OVKLoginTypeValue.kOVKLoginTypeVK, OVKAuthTypeValue.kOVKAuthTypeNone),
        kOVKLoginTypeModelGoogle = new(OVKLoginTypeValue.kOVKLoginTypeGoogle, OVKAuthTypeValue.kOVKAuthTypeNone);

    static NativeExports library = null!;

    static OVKSDK() => Connect(new("ovksdk", typeof(OvksdkStandIn)));

    /// <summary>Starts the library, after creating the dispatcher that receives its results.</summary>
    public static void OVKStart()
    {
        OVKDispatcher.Create();
        Call();
    }

    public static void OVKLogin() => Call();
    public static void OVKSwitchOrBind() => Call();
    public static void OVKStartTermsV2ViewOk() => Call();
    public static void OVKStartTermsV2ViewConfirm() => Call();
    public static void OVKGetGoogleAid() => Call();

    public static void OVKVisitWeb(string url)
    {
        using var texts = new NativeTexts();
        var visitWeb = (delegate* unmanaged[Cdecl]<nint, void>)library[nameof(OVKVisitWeb)];
        visitWeb(texts.Copy(url));
    }

    /// <summary>Returns the token that addresses push messages to this device. It is a credential and must not be logged.</summary>
    public static string? OVKGetToken() => GetText();
    public static string? OVKGetPackageName() => GetText();
    public static string? OVKGetIdfa() => GetText();
    public static string? OVKGetAndroidId() => GetText();
    public static string? OVKGetOSType() => GetText();
    public static string? OVKGetOSVersion() => GetText();
    public static string? OVKGetAppVersion() => GetText();
    public static string? OVKGetDeviceModel() => GetText();
    public static string? OVKGetGameId() => GetText();
    public static string? OVKGetChannelId() => GetText();
    public static string? OVKGetAppId() => GetText();

    public static void OVKCustomerServiceFAQ(IReadOnlyDictionary<string, string>? attrs, IReadOnlyList<string>? tags) =>
        ShowService(attrs, tags);

    public static void OVKCustomerServiceConversation(IReadOnlyDictionary<string, string>? attrs, IReadOnlyList<string>? tags) =>
        ShowService(attrs, tags);

    /// <summary>Reports an event to the attribution service. The event's token is a credential and must not be logged.</summary>
    public static void OVKReport(string name, string? token, IReadOnlyList<string>? args)
    {
        using var texts = new NativeTexts();
        var report = (delegate* unmanaged[Cdecl]<nint, nint, nint, int, void>)library[nameof(OVKReport)];
        report(texts.Copy(name), texts.Copy(token), texts.Copy(args), args?.Count ?? 0);
    }

    /// <summary>Reports an event to the publisher's own log: an error, an event of the game, or a measurement.</summary>
    public static void OVKReportToMovrin(string name, IReadOnlyList<string>? args)
    {
        using var texts = new NativeTexts();
        var report = (delegate* unmanaged[Cdecl]<nint, nint, int, void>)library[nameof(OVKReportToMovrin)];
        report(texts.Copy(name), texts.Copy(args), args?.Count ?? 0);
    }

    // The library's functions have the same names as the methods that call them, so CallerMemberName selects the function.

    /// <summary>Calls the library's function that has the name of the calling method.</summary>
    static void Call([CallerMemberName] string functionName = "") => ((delegate* unmanaged[Cdecl]<void>)library[functionName])();

    /// <summary>Returns a text from the library's function that has the name of the calling method.</summary>
    static string? GetText([CallerMemberName] string functionName = "")
    {
        var getText = (delegate* unmanaged[Cdecl]<nint>)library[functionName];
        return Utils.PtrToString(getText());
    }

    /// <summary>Opens the customer service, through the library's function that has the name of the calling method.</summary>
    /// <param name="attrs">Information about the player, passed as JSON.</param>
    /// <param name="tags">Keywords that describe where the player needs help.</param>
    static void ShowService(
        IReadOnlyDictionary<string, string>? attrs, IReadOnlyList<string>? tags, [CallerMemberName] string functionName = "")
    {
        using var texts = new NativeTexts();
        var data = texts.Copy(attrs is null ? null : Json.Write(attrs));
        var showService = (delegate* unmanaged[Cdecl]<nint, nint, int, void>)library[functionName];
        showService(data, texts.Copy(tags), tags?.Count ?? 0);
    }
}
