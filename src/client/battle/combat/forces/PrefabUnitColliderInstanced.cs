namespace Trelm.Battle;

/// <summary>Stores an id that scripts have given to an object, so that they can identify the object later.</summary>
[Exposed]
public sealed class PrefabUnitColliderInstanced : Component
{
    int EntityId;

    public void Init(int entityId) => EntityId = entityId;
    public int GetEntityId() => EntityId;
    public void SetScale(float size) => Transform.LocalScale = new(size);
    public void SetPosition(Vector3 position) => Transform.Position = position;
}
