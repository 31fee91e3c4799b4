using SharpGLTF.Schema2;

namespace Trelm.Engine;

/// <summary>
/// Adds further content of a model file to an imported model. The animation code adds animations in this way, because the code in this
/// folder must not depend on it. All classes that implement the interface are found automatically.
/// </summary>
interface IModelPart
{
    /// <param name="root">The template of the whole model.</param>
    void Add(ModelRoot model, GameObject root, AssetFile file);
}
