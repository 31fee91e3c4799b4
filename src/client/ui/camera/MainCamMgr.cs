using Trelm.Battle;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>Gives access to the cameras of the game, which are set in the main scene.</summary>
public sealed class MainCamMgr : Component
{
    /// <summary>Camera of the main view, or null in a scene without one.</summary>
    public Camera? mainCam;

    /// <summary>Cameras of the user interface and of the world map.</summary>
    public Camera? uiCam2D, CamWorldMap;

    /// <summary>Tells which parts of the world the main camera sees. The component is looked up on first use.</summary>
    public ObjectActivationZone? objActivationZone => field ??= mainCam.IsAlive() ? mainCam.Get<ObjectActivationZone>() : null;

    /// <summary>The running instance, or null before it is created and after it is destroyed.</summary>
    public static MainCamMgr? Instance { get; private set; }

    protected override void OnCreated()
    {
        Instance = this;
        BattleStage.FindActivationZone = static () => Instance?.objActivationZone;
    }

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }
}
