using SharpGLTF.Schema2;

namespace Trelm.Engine;

/// <summary>
/// Adds further content of a model file to an imported model, for example its animations, which this folder does not know. All classes that
/// implement the interface are found automatically.
/// </summary>
interface IModelPart
{
    void Add(ModelRoot model, GameObject root, AssetFile file);
}
