using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The projectiles in flight.</summary>
public sealed class BulletSystem
{
    readonly BulletList _listBullet = new();

    public int Count => _listBullet.Count;

    public void Add(BaseBullet bullet) => _listBullet.Add(bullet);

    /// <summary>Also while the projectiles are stepped.</summary>
    public void Remove(BaseBullet bullet) => _listBullet.RemoveDelay(bullet);

    public void Update()
    {
        // a hit may reach scripts that change the map, which empties the list
        for (var i = _listBullet.Count - 1; i >= 0; i--) _listBullet[i]?.Update(Clock.Delta);
        _listBullet.FinishRemoveDelay();
    }

    /// <summary>Ends every flight; nothing arrives.</summary>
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
