using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Provides the animated meshes of units by name. The template that contains a mesh is loaded when the mesh is first requested, and stays
/// loaded as long as the mesh is in use.
/// </summary>
public sealed class FactoryInstanced : SingletonT<FactoryInstanced>
{
    /// <summary>
    /// Path of the manifest, a text file that lists in which template each mesh is. Each entry has two lines: the name of the mesh, and the
    /// path of the template.
    /// </summary>
    static readonly string manifestPath = "Assets/Trelm/HotFixResources/InstancedUnits/InstancedMeshRecords.txt".ToLowerInvariant();

    /// <summary>
    /// Value in the manifest for a mesh that does not exist. The error is then logged only once, and not again for each new figure.
    /// </summary>
    const string MissingTemplate = "";

    /// <summary>The meshes of one template, and how often they are in use.</summary>
    sealed class BindSkinnedMeshRef
    {
        public readonly HashSet<InstancedSkinnedMesh> meshs = [];

        /// <summary>
        /// How often <see cref="Create"/> has returned one of the meshes that is still in use. At 0, the meshes are forgotten.
        /// <see cref="ResourcesMgr"/> has a count of its own, which decides when the template is unloaded.
        /// </summary>
        public int refCount;
    }

    /// <summary>For each loaded template, its meshes and how often they are in use.</summary>
    readonly Dictionary<GameObject, BindSkinnedMeshRef> dicMeshRef = [];

    /// <summary>The loaded meshes by their names.</summary>
    readonly Dictionary<string, InstancedSkinnedMesh> ms_meshes = [];

    /// <summary>The path of the template for each mesh, or null until the manifest is needed.</summary>
    Dictionary<string, string>? m_manifest;
    bool isQualityLevelEventRegisted;

    /// <summary>True when figures are drawn with normal maps, which is the case at quality levels above low.</summary>
    public bool isNormalEnabled { get; private set; }

    /// <summary>
    /// Returns the mesh with this name, and loads its template if necessary. The caller has to pass the mesh to <see cref="Destroy"/> after
    /// use. Returns null when there is no such mesh.
    /// </summary>
    public InstancedSkinnedMesh? Create(string meshName)
    {
        if (!isQualityLevelEventRegisted)
        {
            isQualityLevelEventRegisted = true;
            // The feature TankNormal decides whether meshes have normal maps. RefreshFeature calls OnQualityLevelChanged at once, with the
            // current level.
            QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.TankNormal, OnQualityLevelChanged);
            QualityCtrlMgr.Instance.RefreshFeature(FeatureType.TankNormal);
        }
        // The content may have been unloaded while the mesh was still in use. The mesh is then destroyed, so it equals null but is still in
        // the table. Forget it, so that it is loaded again.
        var isDestroyed = ms_meshes.TryGetValue(meshName, out var mesh) && mesh == null;
        if (isDestroyed) Forget(mesh!.Object);
        // Loading the template adds the first reference to it. For a mesh that is already loaded, add a further one.
        if (ms_meshes.TryGetValue(meshName, out mesh)) ResourcesMgr.Instance.AddRef(mesh.Object);
        else
        {
            LoadInstanced(meshName);
            if (!ms_meshes.TryGetValue(meshName, out mesh)) return null;
            CheckQuality(mesh);
        }
        // ResourcesMgr counts the uses of the template, but does not tell when the last one ends. Count them here as well, because Destroy
        // has to remove the mesh from the tables at that moment.
        if (dicMeshRef.TryGetValue(mesh.Object, out var meshRef)) meshRef.refCount++;
        return mesh;
    }

    /// <summary>Releases a mesh. Call this once for each mesh that <see cref="Create"/> has returned.</summary>
    public void Destroy(InstancedSkinnedMesh mesh)
    {
        if (mesh is null || !dicMeshRef.TryGetValue(mesh.Object, out var meshRef)) return;
        ResourcesMgr.Instance.Unload(mesh.Object);
        meshRef.refCount--;
        if (meshRef.refCount <= 0) Forget(mesh.Object);
    }

    /// <summary>Forgets all meshes and the manifest. Call this after an update of the content, which may have changed them.</summary>
    public void Reload()
    {
        m_manifest = null;
        ms_meshes.Clear();
        dicMeshRef.Clear();
    }

    /// <summary>Registers a loaded mesh under a name, unless the name is already taken.</summary>
    public void AddMesh(string meshName, InstancedSkinnedMesh mesh)
    {
        if (mesh == null || !ms_meshes.TryAdd(meshName, mesh)) return;
        if (!dicMeshRef.TryGetValue(mesh.Object, out var meshRef))
        {
            meshRef = new();
            dicMeshRef.Add(mesh.Object, meshRef);
        }
        meshRef.meshs.Add(mesh);
    }

    /// <summary>Removes all meshes of a template from the tables.</summary>
    void Forget(GameObject template)
    {
        if (!dicMeshRef.Remove(template, out var meshRef)) return;
        foreach (var mesh in meshRef.meshs) ms_meshes.Remove(mesh.name);
    }

    /// <summary>Loads the template that contains a mesh, and registers all meshes of this template.</summary>
    void LoadInstanced(string meshName)
    {
        m_manifest ??= ReadManifest();
        if (!m_manifest.TryGetValue(meshName, out var path))
        {
            DebugUtil.LogE($"Instanced Unit {meshName} was not found.");
            m_manifest.Add(meshName, MissingTemplate);
            return;
        }
        if (path == MissingTemplate) return;
        if (ResourcesMgr.Instance.Load<GameObject>(path, autoRef: true) is not { } template) return;
        ParseInstancedTemplate(template);
        if (ms_meshes.ContainsKey(meshName)) return;
        DebugUtil.LogE($"The template '{path}' has no mesh {meshName}.");
        m_manifest[meshName] = MissingTemplate;
        // The caller gets no mesh and so will never release the template. Release it here.
        ResourcesMgr.Instance.Unload(template);
    }

    /// <summary>Registers the meshes of a template that has just been loaded: each one adds itself in its method Init.</summary>
    void ParseInstancedTemplate(GameObject template)
    {
        if (dicMeshRef.ContainsKey(template)) return;
        foreach (var component in template.Components) (component as InstancedSkinnedMesh)?.Init();
        template.Get<AnimationDataSet>()?.Init();
    }

    /// <summary>Reads from the manifest in which template each mesh is. If a mesh is listed twice, the last entry counts.</summary>
    static Dictionary<string, string> ReadManifest()
    {
        var paths = new Dictionary<string, string>();
        if (ResourcesMgr.Instance.Load<TextAsset>(manifestPath, autoRef: false) is not { } manifest) return paths;
        var lines = manifest.Text.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries);
        // Each entry has two lines.
        for (var i = 0; i + 1 < lines.Length; i += 2)
        {
            var meshName = lines[i];
            var path = lines[i + 1];
            if (paths.ContainsKey(meshName)) DebugUtil.LogE($"Same Key Exists: {meshName} - {path}.");
            paths[meshName] = path;
        }
        return paths;
    }

    /// <summary>Switches the normal maps of all loaded meshes on or off when the player changes the quality level.</summary>
    void OnQualityLevelChanged(FeatureLevel level)
    {
        isNormalEnabled = level > FeatureLevel.Low;
        foreach (var mesh in ms_meshes.Values) CheckQuality(mesh);
    }

    /// <summary>Switches the normal map of a mesh on or off, as the quality level requires.</summary>
    void CheckQuality(InstancedSkinnedMesh mesh)
    {
        // Release a normal map that is not needed. One that is needed is loaded when the mesh is drawn.
        if (!isNormalEnabled) mesh.m_normalTex?.Unlink();
        if (mesh.m_material != null) mesh.m_material.SetKeyword(UnitShader.LodLow, !isNormalEnabled);
    }
}
