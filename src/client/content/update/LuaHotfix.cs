using System.Security.Cryptography;
using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Downloads the Lua hot fix and runs it if its digest matches the one in the remote configuration.</summary>
static class LuaHotfix
{
    const float TimeOut = 10f;

    public static IEnumerator<Wait> Fetch(string? expectedDigest, IUpdateHost? host, Action<VersionUpdateError, object?> fail)
    {
        var url = VersionConst.LuaHotfixUrl;
        DebugUtil.LogI("LuaHotfix:" + url);
        using var request = new HttpRequest(url) { TimeOut = TimeOut }.Send();
        yield return Wait.Until(() => request.IsDone);
        if (request.Failed)
        {
            DebugUtil.LogI("LuaHotfix Request Error: " + (request.Error ?? "empty"));
            fail(VersionUpdateError.DownloadVersionInfoError, request.Error);
            yield break;
        }
        if (request.Body.Length == 0) yield break;
        try
        {
            var digest = Convert.ToHexStringLower(SHA256.HashData(request.Body));
            if (digest != expectedDigest)
                throw new InvalidDataException("The hot fix is not the one that the remote configuration names.");
            if (host == null) throw new InvalidOperationException("No script state is there to take the hot fix.");
            host.InstallLuaHotfix(request.Text);
        }
        catch (Exception failure)
        {
            DebugUtil.LogE("LuaHotfix refused: " + failure.Message);
            fail(VersionUpdateError.ParseUpdateInfoError, request.Text);
        }
    }
}
