namespace Trelm.Battle;

/// <summary>The projectiles in flight.</summary>
public sealed class BulletSystem
{
    public void Add(BaseBullet bullet) { }

    /// <summary>Also while the projectiles are stepped.</summary>
    public void Remove(BaseBullet bullet) { }

    public void Update() { }

    /// <summary>Ends every flight; nothing arrives.</summary>
    public void Clear() { }

    public void OnRestartGame() => Clear();
    public void OnChangeMap() => Clear();
}
