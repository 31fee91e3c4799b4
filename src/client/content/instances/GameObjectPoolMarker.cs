namespace Trelm.Content;

/// <summary>Component of an instance that comes from a <see cref="GameObjectPool"/>. Stores to which pool the instance belongs.</summary>
public sealed class GameObjectPoolMarker : IPoolMarker
{
    public GameObjectPool? gameObjPool { get; private set; }

    public override GameObject? GetPrefab() => gameObjPool?.proto;
    public override int GetCategoryId() => gameObjPool?.categoryId ?? 0;

    public override void Init(IGameObjPool pool)
    {
        base.Init(pool);
        gameObjPool = pool as GameObjectPool;
    }
}
