using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Loads the scenes that the scripts ask for.</summary>
public static class SceneLoadMgr
{
    /// <summary>Name of the scene that is loaded when the game restarts.</summary>
    const string RestartScene = "RestartGame";

    /// <summary>Loads a scene, together with the sounds of the game, and enables the main camera.</summary>
    [Exposed]
    public static void LoadMapScene(string inMapName)
    {
        AudioManager.LoadSounds();
        ResourcesMgr.Instance.LoadScene(inMapName);
        EnableMainCam();
    }

    [Exposed]
    public static void LoadStartScene() => LoadMapScene(RestartScene);

    public static void EnableMainCam()
    {
        if (MainCamMgr.Instance is { mainCam: { } camera } && camera != null) camera.Enabled = true;
    }
}
