using System.Security.Cryptography;
using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Downloads the Lua hot fix, a script that corrects errors in other scripts. It is only run if its SHA-256 hash is the one in the remote
/// configuration.
/// </summary>
static class LuaHotfix
{
    const float TimeOut = 10f;

    /// <summary>Routine that downloads the hot fix and runs it. An empty file means that there is no hot fix.</summary>
    /// <param name="fail">Receives the error if this fails. The hot fix has no errors of its own, but uses those of the patch list.</param>
    public static IEnumerator<Wait> Fetch(string? expectedHash, IUpdateHost? host, Action<VersionUpdateError, object?> fail)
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
            var hash = Convert.ToHexStringLower(SHA256.HashData(request.Body));
            if (hash != expectedHash)
                throw new InvalidDataException("Its hash differs from the one in the remote configuration.");
            if (host == null) throw new InvalidOperationException("There is no script state in which it could run.");
            host.InstallLuaHotfix(request.Text);
        }
        catch (Exception failure)
        {
            DebugUtil.LogE("LuaHotfix refused: " + failure.Message);
            fail(VersionUpdateError.ParseUpdateInfoError, request.Text);
        }
    }
}
