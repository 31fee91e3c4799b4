using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>A library that does nothing but remember.</summary>
static unsafe class PlatformLibrary
{
    public static readonly List<nint> Callbacks = [];
    public static List<string> Reported = [];

    /// <param name="place">0 tells of a login, 1 of a change of account, 2 of a link.</param>
    public static void Login(nint error, nint type, string? uid, int place = 0)
    {
        using var texts = new NativeTexts();
        ((delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)Callbacks[place])(error, type, texts.Copy(uid), 0);
    }

    public static void Unread(int count) => ((delegate* unmanaged[Cdecl]<int, void>)Callbacks[6])(count);

    public static void Friends(nint block, int count) => ((delegate* unmanaged[Cdecl]<nint, int, int, nint, int, void>)Callbacks[8])(0, 1, 7, block, count);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterLoginCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterSwitchCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterBindCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterRegionCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterIdentifyCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterLanchUrlCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterCSUnreadMsgCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterFbAppInviteCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterFbFriendsCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterGoogleAidRequestCallback(nint callback) => Callbacks.Add(callback);
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterUserConfirmCallback(nint callback) => Callbacks.Add(callback);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetIdfa() => 0;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReportToMovrin(nint name, nint args, int count) => Remember([name], args, count);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKReport(nint name, nint token, nint args, int count) => Remember([name, token], args, count);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVKCustomerServiceFAQ(nint data, nint tags, int count) => Remember([data], tags, count);

    /// <summary>The list ends with a null besides its count.</summary>
    static void Remember(ReadOnlySpan<nint> texts, nint list, int count)
    {
        Reported = [];
        foreach (var text in texts) Reported.Add(Marshal.PtrToStringUTF8(text) ?? "null");
        if (list == 0) Reported.Add("no list");
        for (var i = 0; list != 0 && i <= count; i++) Reported.Add(Marshal.PtrToStringUTF8(Marshal.ReadIntPtr(list, i * nint.Size)) ?? "end");
    }
}
