namespace Trelm.Map;

/// <summary>The ground around the main camera in which units are processed. It holds no units yet.</summary>
public sealed class ObjectActivationZone
{
    /// <summary>The zone follows the camera by itself: a restart leaves it nothing to do.</summary>
    public void OnRestartGame() { }
}
