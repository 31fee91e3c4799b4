using Trelm.Shell;

namespace Trelm.Sample.Tour;

/// <summary>Starts the whole game from a scene. The game then keeps running, so no other scene can be opened after this one.</summary>
sealed class GameStart : Component
{
    /// <summary>Name of the game's first scene.</summary>
    public string scene = "Bootstrap";

    /// <summary>True to start the game as on a phone, where the player accepts the terms and uses the platform's login.</summary>
    public bool onDevice;

    protected override void OnStarted()
    {
        ServiceSettings.Current.DeviceBuild |= onDevice;
        Scenes.Load(scene);
    }
}
