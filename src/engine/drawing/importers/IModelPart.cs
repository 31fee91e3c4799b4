using SharpGLTF.Schema2;

namespace Trelm.Engine;

/// <summary>Adds to imported models what later folders can make of their files. Every class that implements this is found by itself.</summary>
interface IModelPart
{
    void Add(ModelRoot model, GameObject root, AssetFile file);
}
