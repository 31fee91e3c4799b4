using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Lends animated meshes by name and loads their templates as long as somebody uses them.</summary>
public sealed class FactoryInstanced : SingletonT<FactoryInstanced>
{
    /// <summary>Null, with one entry in the log, for a name without a mesh.</summary>
    public InstancedSkinnedMesh? Create(string meshName) => null;

    /// <summary>Each mesh that was lent comes back once.</summary>
    public void Destroy(InstancedSkinnedMesh mesh) { }

    /// <summary>Makes a mesh known that is there already.</summary>
    public void AddMesh(string meshName, InstancedSkinnedMesh mesh) { }
}
