using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Clips and bones by their names. An unknown name is -1, where nothing else is said.</summary>
public sealed partial class AnimationDataSet
{
    /// <summary>Clips by name; made when the first is asked for, on the main thread.</summary>
    Dictionary<string, int>? m_dictAnim;

    /// <summary>The first clip, and an error, for an unknown name.</summary>
    public int AnimationIndex(string name)
    {
        if (GetAnimationIndex(name) is >= 0 and var index) return index;
        DebugUtil.LogE($"GetAnimationIndex Error: {name} from {m_animationData.FirstOrDefault()?.m_name}.");
        return 0;
    }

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

    /// <summary>The nearest bone above a node.</summary>
    public int GetParentBoneIdx(string nodeName) => IndexIn(m_dictParentBones, nodeName);

    public IEnumerable<string> GetBoneNames() => m_dictBones?.Keys ?? Enumerable.Empty<string>();

    static int IndexIn(DictionaryStrInt? numbers, string name) => numbers is not null && numbers.TryGetValue(name, out var index) ? index : -1;
}
