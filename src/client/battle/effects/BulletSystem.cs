namespace Trelm.Battle;

/// <summary>Projectiles in flight. The place of that system in the frame; nothing is fired yet.</summary>
public sealed class BulletSystem
{
    public void Update() { }
    public void OnRestartGame() { }
    public void OnChangeMap() { }
}
