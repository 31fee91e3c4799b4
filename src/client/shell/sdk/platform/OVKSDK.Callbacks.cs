using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <remarks>
/// The library calls these callbacks on any thread. Its texts are valid only during the call, and the client has to free its records.
/// So each callback first copies its arguments and frees the records, even without subscribers. Only the copies go to the main thread.
/// </remarks>
public static unsafe partial class OVKSDK
{
    /// <summary>Handles the result of a login, of a change of account, or of linking an account.</summary>
    /// <param name="appToken">A credential, which must not be logged.</param>
    public delegate void AccountHandler(OVKError error, OVKLoginTypeModel loginType, string? appUid, string? appToken);

    public static event Action<OVKError>? OnOVKUserConfirm;
    public static event AccountHandler? OnOVKLoginCompleted, OnOVKSwitchCompleted, OnOVKBindCompleted;
    public static event Action<string?>? OnOVKRegionChanged;
    public static event Action? OnOVKIdentified;
    public static event Action<string?>? OnOVKLanchUrlChanged;
    public static event Action<int>? OnOVKCSUnreadMsgReceived;
    public static event Action<OVKError>? OnOVKFbAppInvite;

    /// <summary>
    /// Raised with one page of the player's friends. The values after the result are the page's index, whether more pages follow, and the
    /// friends, or null if there are none.
    /// </summary>
    public static event Action<OVKError, int, bool, OVKThirdPartyInfo[]?>? OnOVKFbFriendsQueryCompleted;

    public static event Action<string?>? OnOVKGoogleAidRequested;

    /// <summary>Uses this library from now on, and registers the callbacks with it.</summary>
    internal static void Connect(NativeExports exports)
    {
        library = exports;
        Register("OVKRegisterLoginCallback", (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)&OnOVKLoginCallback);
        Register("OVKRegisterSwitchCallback", (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)&OnOVKSwitchCallback);
        Register("OVKRegisterBindCallback", (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)&OnOVKBindCallback);
        Register("OVKRegisterRegionCallback", (delegate* unmanaged[Cdecl]<nint, void>)&OnOVKRegionCallback);
        Register("OVKRegisterIdentifyCallback", (delegate* unmanaged[Cdecl]<void>)&OnOVKIdentifyCallback);
        Register("OVKRegisterLanchUrlCallback", (delegate* unmanaged[Cdecl]<nint, void>)&OnOVKLanchUrlCallback);
        Register("OVKRegisterCSUnreadMsgCallback", (delegate* unmanaged[Cdecl]<int, void>)&OnOVKCSUnreadMsgCallback);
        Register("OVKRegisterFbAppInviteCallback", (delegate* unmanaged[Cdecl]<nint, void>)&OnOVKFbAppInviteCallback);
        Register("OVKRegisterFbFriendsCallback", (delegate* unmanaged[Cdecl]<nint, int, int, nint, int, void>)&OnOVKFbFriendsCallback);
        Register("OVKRegisterGoogleAidRequestCallback", (delegate* unmanaged[Cdecl]<nint, void>)&OnOVKGoogleAidRequestCallback);
        Register("OVKRegisterUserConfirmCallback", (delegate* unmanaged[Cdecl]<nint, void>)&OnOVKUserConfirmCallback);
    }

    /// <summary>Passes a callback to the library's function of this name.</summary>
    static void Register(string entry, void* callback)
    {
        try { ((delegate* unmanaged[Cdecl]<void*, void>)library[entry])(callback); }
        // The static constructor calls this method. An exception would make the whole class unusable, so log the missing function instead.
        catch (EntryPointNotFoundException exception) { Log.Error(exception.Message); }
    }

    /// <summary>Raises an event on the main thread. If the event has no subscribers at the time of this call, it is dropped.</summary>
    /// <param name="handler">Returns the current subscribers of the event.</param>
    /// <param name="raise">Calls the subscribers with the event's values.</param>
    static void RaiseOnMainThread<T>(Func<T?> handler, Action<T> raise) where T : Delegate
    {
        if (!Utils.IsDelegateValid(handler())) return;
        OVKDispatcher.AddAction(() =>
        {
            if (handler() is { } listener) raise(listener);
        });
    }

    /// <summary>Copies the result of a login or of another change of the account, and raises the event on the main thread.</summary>
    static void RaiseOnMainThread(Func<AccountHandler?> handler, nint error, nint loginType, nint appUid, nint appToken)
    {
        var result = Utils.PtrToStructure<OVKError>(error, shouldFree: true);
        var type = Utils.PtrToStructure<OVKLoginTypeModel>(loginType, shouldFree: true);
        var uid = Utils.PtrToString(appUid);
        var token = Utils.PtrToString(appToken);
        RaiseOnMainThread(handler, raise => raise(result, type, uid, token));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKLoginCallback(nint error, nint loginType, nint appUid, nint appToken) =>
        RaiseOnMainThread(static () => OnOVKLoginCompleted, error, loginType, appUid, appToken);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKSwitchCallback(nint error, nint loginType, nint appUid, nint appToken) =>
        RaiseOnMainThread(static () => OnOVKSwitchCompleted, error, loginType, appUid, appToken);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKBindCallback(nint error, nint loginType, nint appUid, nint appToken) =>
        RaiseOnMainThread(static () => OnOVKBindCompleted, error, loginType, appUid, appToken);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKRegionCallback(nint region)
    {
        var text = Utils.PtrToString(region);
        RaiseOnMainThread(static () => OnOVKRegionChanged, raise => raise(text));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKIdentifyCallback() => RaiseOnMainThread(static () => OnOVKIdentified, static raise => raise());

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKLanchUrlCallback(nint url)
    {
        var text = Utils.PtrToString(url);
        RaiseOnMainThread(static () => OnOVKLanchUrlChanged, raise => raise(text));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKCSUnreadMsgCallback(int msgCount) =>
        RaiseOnMainThread(static () => OnOVKCSUnreadMsgReceived, raise => raise(msgCount));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKFbAppInviteCallback(nint error)
    {
        var result = Utils.PtrToStructure<OVKError>(error, shouldFree: true);
        RaiseOnMainThread(static () => OnOVKFbAppInvite, raise => raise(result));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKFbFriendsCallback(nint error, int pageIndex, int hasNext, nint friends, int length)
    {
        var result = Utils.PtrToStructure<OVKError>(error, shouldFree: true);
        var infos = Utils.PtrToStructureArray<OVKThirdPartyInfo>(friends, length, shouldFree: true);
        RaiseOnMainThread(static () => OnOVKFbFriendsQueryCompleted, raise => raise(result, pageIndex, hasNext != 0, infos));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKGoogleAidRequestCallback(nint googleAid)
    {
        var text = Utils.PtrToString(googleAid);
        RaiseOnMainThread(static () => OnOVKGoogleAidRequested, raise => raise(text));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnOVKUserConfirmCallback(nint error)
    {
        var result = Utils.PtrToStructure<OVKError>(error, shouldFree: true);
        RaiseOnMainThread(static () => OnOVKUserConfirm, raise => raise(result));
    }
}
