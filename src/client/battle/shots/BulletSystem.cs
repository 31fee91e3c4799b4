using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The list of all projectiles in flight. It updates them in each frame.</summary>
public sealed class BulletSystem
{
    readonly BulletList _listBullet = new();

    public int Count => _listBullet.Count;

    public void Add(BaseBullet bullet) => _listBullet.Add(bullet);

    /// <summary>Removes a projectile. This is safe while the projectiles are being updated.</summary>
    public void Remove(BaseBullet bullet) => _listBullet.RemoveDelay(bullet);

    public void Update()
    {
        // A hit may run scripts that change the map, which clears this list during the loop. Entries that were cleared are null.
        for (var i = _listBullet.Count - 1; i >= 0; i--) _listBullet[i]?.Update(Clock.Delta);
        _listBullet.FinishRemoveDelay();
    }

    /// <summary>Destroys all projectiles in flight. Their hits are not applied.</summary>
    public void Clear()
    {
        for (var i = _listBullet.Count - 1; i >= 0; i--) _listBullet[i]?.Destroy();
        _listBullet.Clear();
    }

    public void OnRestartGame() => Clear();
    public void OnChangeMap() => Clear();

    /// <summary>A list in which each projectile knows its own index, so that it is removed without a search.</summary>
    sealed class BulletList() : AdvancedList<BaseBullet>(128)
    {
        protected override void SetItemIndex(BaseBullet item, int idx) => item.idxInList = idx;
        protected override int GetItemIndex(BaseBullet item) => item.idxInList;
    }
}
