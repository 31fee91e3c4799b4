namespace Trelm.Content;

/// <summary>Loads the scenes that the scripts ask for.</summary>
public static class SceneLoadMgr
{
    const string RestartScene = "RestartGame";

    /// <summary>The camera that every scene is seen through; set by whoever owns it.</summary>
    public static Camera? MainCam { get; set; }

    [Exposed]
    public static void LoadMapScene(string inMapName)
    {
        ResourcesMgr.Instance.LoadScene(inMapName);
        EnableMainCam();
    }

    [Exposed]
    public static void LoadStartScene() => LoadMapScene(RestartScene);

    public static void EnableMainCam()
    {
        if (MainCam != null) MainCam.Enabled = true;
    }
}
