using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Replaces the platform's native library. Stores the callbacks of the client, and what the client reports.</summary>
static unsafe class PlatformLibrary
{
    /// <summary>The callbacks of the client, in the order in which it registers them.</summary>
    public static readonly List<nint> Callbacks = [];

    /// <summary>The texts of the last call. "end" stands for the null pointer that ends a list, and "no list" for a missing one.</summary>
    public static List<string> Reported = [];

    /// <summary>Reports an account to the client.</summary>
    /// <param name="callbackIndex">0 for a login, 1 for a change of account, 2 for a linked account.</param>
    public static void Login(nint error, nint type, string? uid, int callbackIndex = 0)
    {
        using var texts = new NativeTexts();
        var callback = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)Callbacks[callbackIndex];
        callback(error, type, texts.Copy(uid), 0);
    }

    /// <summary>Reports the number of unread messages.</summary>
    public static void Unread(int count) => ((delegate* unmanaged[Cdecl]<int, void>)Callbacks[6])(count);

    /// <summary>Reports a page of friends, whose records follow each other in one block of memory.</summary>
    public static void Friends(nint block, int count)
    {
        var callback = (delegate* unmanaged[Cdecl]<nint, int, int, nint, int, void>)Callbacks[8];
        // The arguments are: no error record (0), page 1, and more pages follow, for which any number except 0 stands.
        callback(0, 1, 7, block, count);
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
