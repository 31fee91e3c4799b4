namespace Trelm.Battle;

/// <summary>Wrecks that stay, sink and go. The place of that system in the frame; there are no wrecks yet.</summary>
public sealed class ResidualBodySystem
{
    public void Update() { }
    public void OnRestartGame() { }
    public void OnChangeMap() { }
}
