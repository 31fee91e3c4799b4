using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Lends animated meshes by name and loads their templates as long as somebody uses them.</summary>
public sealed class FactoryInstanced : SingletonT<FactoryInstanced>
{
    /// <summary>Pairs of lines: a mesh, and the template that it is in.</summary>
    static readonly string manifestPath = "Assets/Trelm/HotFixResources/InstancedUnits/InstancedMeshRecords.txt".ToLowerInvariant();

    /// <summary>Stands for the template of a mesh that the log has called missing: each new figure would ask for it again.</summary>
    const string Nowhere = "";

    /// <summary>The meshes of one template, and how many of them are lent.</summary>
    sealed class BindSkinnedMeshRef
    {
        public readonly HashSet<InstancedSkinnedMesh> meshs = [];
        public int refCount;
    }

    readonly Dictionary<GameObject, BindSkinnedMeshRef> dicMeshRef = [];
    readonly Dictionary<string, InstancedSkinnedMesh> ms_meshes = [];
    Dictionary<string, string>? m_manifest;
    bool isQualityLevelEventRegisted;

    /// <summary>Relief is shown where the quality is above low.</summary>
    public bool isNormalEnabled { get; private set; }

    /// <summary>Null, with one entry in the log, for a name without a mesh.</summary>
    public InstancedSkinnedMesh? Create(string meshName)
    {
        if (!isQualityLevelEventRegisted)
        {
            isQualityLevelEventRegisted = true;
            QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.TankNormal, OnQualityLevelChanged);
            QualityCtrlMgr.Instance.RefreshFeature(FeatureType.TankNormal);
        }
        // the content may have been dropped under those who still held it
        if (ms_meshes.TryGetValue(meshName, out var mesh) && mesh == null) Forget(mesh!.Object);
        if (ms_meshes.TryGetValue(meshName, out mesh)) ResourcesMgr.Instance.AddRef(mesh.Object);
        else
        {
            LoadInstanced(meshName);
            if (!ms_meshes.TryGetValue(meshName, out mesh)) return null;
            CheckQuality(mesh);
        }
        if (dicMeshRef.TryGetValue(mesh.Object, out var lent)) lent.refCount++;
        return mesh;
    }

    /// <summary>Each mesh that was lent comes back once.</summary>
    public void Destroy(InstancedSkinnedMesh mesh)
    {
        if (mesh is null || !dicMeshRef.TryGetValue(mesh.Object, out var lent)) return;
        ResourcesMgr.Instance.Unload(mesh.Object);
        if (--lent.refCount <= 0) Forget(mesh.Object);
    }

    /// <summary>After a patch, which may have brought other meshes.</summary>
    public void Reload()
    {
        m_manifest = null;
        ms_meshes.Clear();
        dicMeshRef.Clear();
    }

    /// <summary>Makes a mesh known that is there already.</summary>
    public void AddMesh(string meshName, InstancedSkinnedMesh mesh)
    {
        if (mesh == null || !ms_meshes.TryAdd(meshName, mesh)) return;
        if (!dicMeshRef.TryGetValue(mesh.Object, out var lent)) dicMeshRef.Add(mesh.Object, lent = new());
        lent.meshs.Add(mesh);
    }

    void Forget(GameObject template)
    {
        if (!dicMeshRef.Remove(template, out var lent)) return;
        foreach (var mesh in lent.meshs) ms_meshes.Remove(mesh.name);
    }

    void LoadInstanced(string meshName)
    {
        m_manifest ??= ReadManifest();
        if (!m_manifest.TryGetValue(meshName, out var path))
        {
            DebugUtil.LogE($"Instanced Unit {meshName} was not found.");
            m_manifest.Add(meshName, Nowhere);
            return;
        }
        if (path == Nowhere || ResourcesMgr.Instance.Load<GameObject>(path, autoRef: true) is not { } template) return;
        ParseInstancedTemplate(template);
        if (ms_meshes.ContainsKey(meshName)) return;
        DebugUtil.LogE($"The template '{path}' has no mesh {meshName}.");
        m_manifest[meshName] = Nowhere;
        // nobody will ever give it back
        ResourcesMgr.Instance.Unload(template);
    }

    void ParseInstancedTemplate(GameObject template)
    {
        if (dicMeshRef.ContainsKey(template)) return;
        foreach (var component in template.Components) (component as InstancedSkinnedMesh)?.Init();
        template.Get<AnimationDataSet>()?.Init();
    }

    static Dictionary<string, string> ReadManifest()
    {
        var paths = new Dictionary<string, string>();
        if (ResourcesMgr.Instance.Load<TextAsset>(manifestPath, autoRef: false) is not { } manifest) return paths;
        var lines = manifest.Text.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries);
        for (var i = 0; i + 1 < lines.Length; i += 2)
        {
            if (!paths.TryAdd(lines[i], lines[i + 1])) DebugUtil.LogE($"Same Key Exists: {lines[i]} - {lines[i + 1]}.");
            paths[lines[i]] = lines[i + 1];
        }
        return paths;
    }

    void OnQualityLevelChanged(FeatureLevel level)
    {
        isNormalEnabled = level > FeatureLevel.Low;
        foreach (var mesh in ms_meshes.Values) CheckQuality(mesh);
    }

    void CheckQuality(InstancedSkinnedMesh mesh)
    {
        if (!isNormalEnabled) mesh.m_normalTex?.Unlink();
        if (mesh.m_material != null) mesh.m_material.SetKeyword(UnitShader.LodLow, !isNormalEnabled);
    }
}
