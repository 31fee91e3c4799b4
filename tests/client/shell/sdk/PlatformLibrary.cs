using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Replaces the platform's native library. Stores the callbacks of the client, and what the client reports.</summary>
static unsafe class PlatformLibrary
{
    /// <summary>Indices of some callbacks in the list <see cref="Callbacks"/>.</summary>
    public const int LoginCallback = 0, SwitchCallback = 1, BindCallback = 2, UnreadCallback = 6, FriendsCallback = 8;

    /// <summary>The callbacks of the client, in the order in which it registers them.</summary>
    public static readonly List<nint> Callbacks = [];

    /// <summary>The texts of the last call. "end" stands for the null pointer that ends a list, and "no list" for a missing one.</summary>
    public static List<string> Reported = [];

    /// <summary>Reports to the client that a login, a change of account or the linking of an account has ended.</summary>
    /// <param name="error">Address of the <see cref="OVKError"/> with the result, or 0 without one.</param>
    /// <param name="type">Address of the <see cref="OVKLoginTypeModel"/> of the account, or 0 without one.</param>
    /// <param name="uid">Id of the account.</param>
    /// <param name="callbackIndex">The callback to call, which tells what has ended.</param>
    public static void ReportAccount(nint error, nint type, string? uid, int callbackIndex = LoginCallback)
    {
        using var texts = new NativeTexts();
        var callback = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)Callbacks[callbackIndex];
        callback(error, type, texts.Copy(uid), 0);
    }

    /// <summary>Reports the number of unread messages.</summary>
    public static void ReportUnread(int count) => ((delegate* unmanaged[Cdecl]<int, void>)Callbacks[UnreadCallback])(count);

    /// <summary>Reports a page of friends, whose records follow each other in one block of memory.</summary>
    /// <param name="hasNext">0 for the last page. Any other number means that more pages follow.</param>
    public static void ReportFriends(nint block, int count, int hasNext)
    {
        var callback = (delegate* unmanaged[Cdecl]<nint, int, int, nint, int, void>)Callbacks[FriendsCallback];
        const nint noError = 0;
        const int page = 1;
        callback(noError, page, hasNext, block, count);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterLoginCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterSwitchCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterBindCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterRegionCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterIdentifyCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterLanchUrlCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterCSUnreadMsgCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterFbAppInviteCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterFbFriendsCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterGoogleAidRequestCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKRegisterUserConfirmCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint OVKGetIdfa() => 0;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReportToMovrin(nint name, nint args, int count) => Remember([name], args, count);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReport(nint name, nint token, nint args, int count) => Remember([name, token], args, count);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKCustomerServiceFAQ(nint data, nint tags, int count) => Remember([data], tags, count);

    /// <summary>Stores the arguments of a call in <see cref="Reported"/>. All of them are texts in native memory.</summary>
    /// <param name="texts">The arguments that are a single text.</param>
    /// <param name="list">The argument that is a list of texts, or 0 without a list.</param>
    /// <param name="count">Number of texts in the list. Behind them, the list has to end with a null pointer.</param>
    static void Remember(ReadOnlySpan<nint> texts, nint list, int count)
    {
        Reported = [];
        foreach (var text in texts) Reported.Add(Marshal.PtrToStringUTF8(text) ?? "null");
        if (list == 0)
        {
            Reported.Add("no list");
            return;
        }
        // Also read the null pointer at the end, which is stored as "end".
        for (var i = 0; i <= count; i++)
        {
            var text = Marshal.ReadIntPtr(list, i * nint.Size);
            Reported.Add(Marshal.PtrToStringUTF8(text) ?? "end");
        }
    }
}
