using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Looks up clips and bones by name. Unless stated otherwise, the result for an unknown name is -1.</summary>
public sealed partial class AnimationDataSet
{
    /// <summary>
    /// Index of each clip by its name. The table is created at the first lookup. Only the main thread looks up clips, so there is no lock.
    /// </summary>
    Dictionary<string, int>? m_dictAnim;

    /// <summary>Returns the index of a clip. An unknown name is logged as an error, and 0 (the first clip) is returned.</summary>
    public int AnimationIndex(string name)
    {
        var index = GetAnimationIndex(name);
        if (index >= 0) return index;
        DebugUtil.LogE($"GetAnimationIndex Error: {name} from {m_animationData.FirstOrDefault()?.m_name}.");
        return 0;
    }

    /// <summary>Returns the index of a clip, or -1 for an unknown name.</summary>
    public int GetAnimationIndex(string name)
    {
        if (m_dictAnim is null)
        {
            m_dictAnim = [];
            for (var i = 0; i < m_animationData.Length; i++) m_dictAnim.TryAdd(m_animationData[i].m_name, i);
        }
        return m_dictAnim.GetValueOrDefault(name, -1);
    }

    public int GetBoneIndex(string boneName) => IndexIn(m_dictBones, boneName);

    /// <summary>Returns the index of the nearest bone above a node, or -1.</summary>
    public int GetParentBoneIdx(string nodeName) => IndexIn(m_dictParentBones, nodeName);

    public IEnumerable<string> GetBoneNames() => m_dictBones?.Keys ?? Enumerable.Empty<string>();

    static int IndexIn(DictionaryStrInt? indices, string name)
    {
        if (indices is null) return -1;
        return indices.TryGetValue(name, out var index) ? index : -1;
    }
}
