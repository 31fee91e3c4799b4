using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>This part of the class changes scene objects. Destroyed objects are treated like null.</summary>
public static partial class LuaAssistantCommonUtil
{
    public static bool IsGameObjectNull(GameObject? obj) => !obj.IsAlive();
    public static bool IsComponentNull(Component? comp) => !comp.IsAlive();
    public static bool IsObjectNull(object? obj) => !obj.IsAlive();
    public static bool IsGameObjectActiveInHierarchy(GameObject? go) => go.IsAlive() && go.ActiveInHierarchy;

    /// <summary>Activates or deactivates an object, unless it is in this state already.</summary>
    public static void TrySetGameObjectActiveState(GameObject? obj, bool isActive)
    {
        if (obj.IsAlive() && obj.ActiveSelf != isActive) obj.SetActive(isActive);
    }

    public static void TryForceSetGameObjectActiveState(GameObject? obj, bool isActive)
    {
        if (obj.IsAlive()) obj.SetActive(isActive);
    }

    public static void TrySetGameObjectPosByXyz(GameObject? obj, float x, float y, float z)
    {
        if (obj.IsAlive()) obj.Transform.Position = new(x, y, z);
    }

    /// <summary>Moves an object to the position of another one, plus an offset.</summary>
    public static void SetPosFromSrcGameObjWithOffset(GameObject? obj, GameObject? srcObj, float x, float y, float z)
    {
        if (obj.IsAlive() && srcObj.IsAlive()) obj.Transform.Position = srcObj.Transform.Position + new Vector3(x, y, z);
    }

    /// <summary>Sets the layer of an object and of all objects below it, including inactive ones.</summary>
    public static void SetGameObjectLayer(GameObject obj, int layer)
    {
        obj.Layer = layer;
        foreach (var child in obj.Transform.Children) SetGameObjectLayer(child.Object, layer);
    }

    /// <summary>Returns the table of an object's script, or null when the object has no script.</summary>
    public static LuaTable? GetLuaBehaviourTable(GameObject? go) => go.IsAlive() ? go.Get<LuaBehaviour>()?.GetLuaTable() : null;

    public static void LineRenderSetPositions(GameObject? go, Vector3[]? pos)
    {
        if (pos is not null && go.IsAlive()) go.Get<LineRenderer>()?.SetPositions(pos);
    }

    public static void SetMeshRenderPropertyBlock(Renderer? render, PropertyBlock? block)
    {
        if (render.IsAlive() && block is not null) render.SetBlock(block);
    }

    /// <summary>Sets the render queue of a text's font, which affects all other texts in that font as well.</summary>
    public static void SetTextMeshRenderQueue(TextMesh? mesh, int renderQueue)
    {
        if (mesh.IsAlive() && mesh.Font.IsAlive()) mesh.Font.Material.RenderQueue = renderQueue;
    }

    public static void SetParticleSystemStartColor(ParticleSystem ps, Color color) => ps.StartColor = color;
    public static void SetParticleSystemSpeedModifier(ParticleSystem ps, float speed) => ps.StartSpeed = speed;

    public static Mesh CreateMesh() => new() { Name = "[LuaCommon]" };

    /// <summary>Creates a mesh that is optimised for frequent changes.</summary>
    public static Mesh CreateNewMesh() => new() { Name = "[LuaCommon-Dynamic]", Dynamic = true };

    /// <summary>Sets the vertices of a mesh. Call it before <see cref="SetMeshTriangle"/>, whose indices refer to these vertices.</summary>
    public static void SetMeshVertice(Mesh mesh, List<Vector3> vertices) => mesh.Positions.Set(Refill(MiscUtil.vertexCache, vertices));

    public static void SetMeshTriangle(Mesh mesh, List<int> triangles) => mesh.SetTriangles(Refill(MiscUtil.indexCache, triangles));
    public static void SetMeshUVs(Mesh mesh, List<Vector2> uvs) => mesh.Uv0.Set(Refill(MiscUtil.uvCache, uvs));

    /// <summary>Copies the values to a list that is used again for every call, and returns this list.</summary>
    static List<T> Refill<T>(List<T> cache, List<T> values)
    {
        cache.Clear();
        cache.AddRange(values);
        return cache;
    }
}
