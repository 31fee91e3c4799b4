using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Holds and updates all projectiles in flight.</summary>
public sealed class BulletSystem
{
    readonly BulletList _listBullet = new();

    public int Count => _listBullet.Count;

    public void Add(BaseBullet bullet) => _listBullet.Add(bullet);

    /// <summary>Removes a projectile. This is safe while the projectiles are being updated.</summary>
    public void Remove(BaseBullet bullet) => _listBullet.RemoveDelay(bullet);

    public void Update()
    {
        // A hit may run scripts that change the map. This clears the list during the loop, so entries may be null.
        for (var i = _listBullet.Count - 1; i >= 0; i--) _listBullet[i]?.Update(Clock.Delta);
        _listBullet.FinishRemoveDelay();
    }

    /// <summary>Ends all flights without applying their damage.</summary>
    public void Clear()
    {
        for (var i = _listBullet.Count - 1; i >= 0; i--) _listBullet[i]?.Destroy();
        _listBullet.Clear();
    }

    public void OnRestartGame() => Clear();
    public void OnChangeMap() => Clear();

    sealed class BulletList() : AdvancedList<BaseBullet>(128)
    {
        protected override void SetItemIndex(BaseBullet item, int idx) => item.idxInList = idx;
        protected override int GetItemIndex(BaseBullet item) => item.idxInList;
    }
}
