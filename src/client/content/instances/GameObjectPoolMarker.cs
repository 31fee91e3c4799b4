namespace Trelm.Content;

/// <summary>Marker of an instance from a <see cref="GameObjectPool"/>.</summary>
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
