using Trelm.Shell;

namespace Trelm.Sample.Tour;

/// <summary>Goes on to the game at once. It stays once it runs, so no other scene follows.</summary>
sealed class GameStart : Component
{
    /// <summary>The scene that the game starts with.</summary>
    public string scene = "Bootstrap";

    /// <summary>As on a phone, with terms to accept and the platform's login.</summary>
    public bool onDevice;

    protected override void OnStarted()
    {
        ServiceSettings.Current.DeviceBuild |= onDevice;
        Scenes.Load(scene);
    }
}
