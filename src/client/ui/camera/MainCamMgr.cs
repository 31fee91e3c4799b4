using Trelm.Battle;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>The cameras of the game, set in the main scene.</summary>
public sealed class MainCamMgr : Component
{
    /// <summary>The main view; a scene may lack one.</summary>
    public Camera? mainCam;

    public Camera? uiCam2D, CamWorldMap;

    /// <summary>What the main camera sees; looked up on first use.</summary>
    public ObjectActivationZone? objActivationZone => field ??= mainCam.IsAlive() ? mainCam.Get<ObjectActivationZone>() : null;

    /// <summary>Null until the component has woken.</summary>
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
