namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Tags for the starts and ends of activities that the reports still need, in the order in which they happened.</summary>
    readonly List<TrackerTag?> m_tags = new(8);

    /// <summary>
    /// For each activity that has started since the last report, the tag that counts these starts. The key is the name of the activity.
    /// </summary>
    readonly Dictionary<string, TrackerTag> m_currTags = [];

    /// <summary>The result of <see cref="GetReportTags"/>. The list is reused for each report.</summary>
    readonly List<TrackerTag> m_reportTags = new(8);

    /// <summary>Indices in <see cref="m_tags"/> of the tags that mark an end. Used only while a report is made.</summary>
    readonly List<int> m_removedTags = new(4);

    /// <summary>Hashes of the names that the current report already contains.</summary>
    readonly HashSet<int> m_cachedTags = [];

    /// <summary>
    /// Notes the start of an activity, such as opening a panel or loading an asset. The reports name it until it has ended.
    /// </summary>
    /// <param name="autoRemoveOnNextFrame">
    /// True for an activity without a duration. Its end is noted automatically in the next frame.
    /// </param>
    public void AddTag(string tag, bool autoRemoveOnNextFrame)
    {
        if (!m_inited) return;
        if (m_currTags.TryGetValue(tag, out var current))
        {
            current.count++;
            return;
        }
        current = AddRecord(tag, add: true);
        current.removeOnNextFrame = autoRemoveOnNextFrame;
        current.count = 1;
        m_currTags.Add(tag, current);
    }

    /// <summary>Notes the end of an activity. The next report still names this activity, later ones do not.</summary>
    public void RemoveTag(string tag)
    {
        if (m_inited) AddRecord(tag, add: false);
    }

    /// <summary>Adds a tag for the start of an activity, or for its end if <paramref name="add"/> is false.</summary>
    TrackerTag AddRecord(string name, bool add)
    {
        var tag = TrackerTagPool.Instance.Get();
        tag.name = name;
        tag.hash = name.GetHashCode();
        tag.frameIdx = Clock.Frame;
        tag.add = add;
        tag.removeOnNextFrame = false;
        tag.count = 0;
        m_tags.Add(tag);
        return tag;
    }

    /// <summary>Releases all tags, so that no later report names their activities.</summary>
    void ForgetTags()
    {
        foreach (var tag in m_tags) TrackerTagPool.Instance.Release(tag!);
        m_tags.Clear();
        m_currTags.Clear();
    }

    /// <summary>Notes the end of all activities that were added before this frame and have to end automatically.</summary>
    void UpdateAutoRemoveTag(int frame)
    {
        // RemoveTag notes the end of an activity as another tag in this list. The loop leaves out these new tags.
        var count = m_tags.Count;
        for (var i = 0; i < count; i++)
        {
            var tag = m_tags[i];
            if (tag is not { removeOnNextFrame: true }) continue;
            if (tag.frameIdx >= frame) continue;
            tag.removeOnNextFrame = false;
            RemoveTag(tag.name);
        }
    }

    /// <summary>
    /// Returns the activities for a report, each name only once. Activities that have ended are contained for the last time.
    /// </summary>
    /// <param name="frame">Last frame of the report. Later starts and ends are left for the next report.</param>
    /// <remarks>
    /// An activity that starts again after a report gets a second tag. Until the activity has ended, the reports contain only its first
    /// tag, so they do not count the second start.
    /// </remarks>
    List<TrackerTag> GetReportTags(int frame)
    {
        m_reportTags.Clear();
        m_removedTags.Clear();
        m_cachedTags.Clear();
        for (var i = 0; i < m_tags.Count && m_tags[i]!.frameIdx <= frame; i++)
        {
            var tag = m_tags[i]!;
            var isEnd = !tag.add;
            if (isEnd)
            {
                m_removedTags.Add(i);
                continue;
            }
            var isAlreadyReported = !m_cachedTags.Add(tag.hash);
            if (isAlreadyReported) continue;
            m_reportTags.Add(tag);
            // The tag is now part of a report, so its count must not change any more. The next start gets a new tag.
            m_currTags.Remove(tag.name);
        }

        // Later reports must not contain the activities that have ended, so release their tags.
        foreach (var index in m_removedTags) ReleaseEndedTags(index);
        if (m_removedTags.Count > 0) m_tags.RemoveAll(static tag => tag is null);
        return m_reportTags;
    }

    /// <summary>Releases the tag for the end of an activity, and all earlier tags with the same name.</summary>
    /// <param name="endIndex">Index of the tag for the end.</param>
    void ReleaseEndedTags(int endIndex)
    {
        var endTag = m_tags[endIndex];
        if (endTag is null) return;
        var hash = endTag.hash;
        for (var i = 0; i <= endIndex; i++)
        {
            var tag = m_tags[i];
            if (tag is null || tag.hash != hash) continue;
            // AddTag() looks for a tag with the same name in m_currTags, and counts further starts in it. Remove the released tag there, so
            // that the next start gets a new tag.
            var isCounted = m_currTags.TryGetValue(tag.name, out var current) && current == tag;
            if (isCounted) m_currTags.Remove(tag.name);
            TrackerTagPool.Instance.Release(tag);
            m_tags[i] = null;
        }
    }

    /// <summary>The start or the end of an activity, such as an open panel or the loading of an asset.</summary>
    public sealed class TrackerTag : IReset
    {
        public string name = "";

        /// <summary>Hash of the name. Tags are compared by it.</summary>
        public int hash;

        public int frameIdx;
        public bool removeOnNextFrame;

        /// <summary>True for the start of an activity, false for its end.</summary>
        public bool add;

        /// <summary>How often the activity started before the first report that contains this tag.</summary>
        public int count;

        /// <summary>Does nothing, because a report is still read after its tags were released.</summary>
        public void Reset() { }
    }

    /// <summary>The pool of unused tags.</summary>
    public sealed class TrackerTagPool : ObjectPoolT<TrackerTag, TrackerTagPool>;
}
