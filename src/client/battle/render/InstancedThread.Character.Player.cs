namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>How a figure plays its clips: it fades from a frozen frame into the first one of the next clip, and remembers one more request.</summary>
    public partial class Character
    {
        const float DefaultTransition = 0.2f;

        int m_animationIndex = -1, m_targetAnimationIndex = -1, m_nextTargetAnimationIndex = -1;

        /// <summary>Seconds of the clip that is played, or since the fade began.</summary>
        float m_animationTime;
        float m_transitionTime = 1f, m_nextTransitionTime = DefaultTransition, m_speedScale = 1f, m_nextSpeedScale = 1f;
        bool m_looping = true, m_loopingLastAnim = true, m_nextLooping, m_inTransition, m_animationFinished;

        /// <summary>The clip that is played; -1 before the first.</summary>
        public int animationIndex
        {
            get
            {
                lock (gate) return m_animationIndex;
            }
        }

        /// <summary>The last job came to the end of a clip that does not loop.</summary>
        public bool animationFinished
        {
            get
            {
                lock (gate) return m_animationFinished;
            }
        }

        /// <summary>Fades to a clip, right after the fade that is running.</summary>
        /// <param name="transitionTime">Seconds of the fade.</param>
        public void PlayAnimation(int clip, bool looping, float transitionTime, float speedScale)
        {
            // told once, here: the player passes over it in every frame
            if (clip >= animationDataSet?.animationCount) animationDataSet.GetAnimationData(clip);
            lock (gate) Request(clip, looping, transitionTime, speedScale);
        }

        /// <summary>Jumps into a clip.</summary>
        /// <param name="percent">The part of the clip that is over, from 0 to 1.</param>
        public void PlayAnimationPercent(int clip, bool looping, float percent, float speedScale)
        {
            if (animationDataSet is not { } data || (uint)clip >= (uint)data.animationCount) return;
            lock (gate)
            {
                (m_animationIndex, m_targetAnimationIndex, m_inTransition, m_transitionTime) = (clip, -1, false, 0f);
                (m_loopingLastAnim, m_looping, m_speedScale) = (m_looping, looping, speedScale);
                m_animationTime = speedScale == 0f ? 0f : (percent is >= 0f and <= 1f ? percent : 0f) * data.GetFrameCount(clip) / (speedScale * AnimationDataSet.AniFramePerSec);
            }
        }

        /// <summary>As if no clip had been started.</summary>
        public void ClearCurrentAnim()
        {
            lock (gate)
            {
                m_animationIndex = m_targetAnimationIndex = m_nextTargetAnimationIndex = -1;
                m_animationTime = 0f;
                m_transitionTime = m_speedScale = m_nextSpeedScale = 1f;
                m_nextTransitionTime = DefaultTransition;
                m_looping = m_loopingLastAnim = true;
                m_nextLooping = m_inTransition = m_animationFinished = false;
            }
        }

        void Request(int clip, bool looping, float transitionTime, float speedScale)
        {
            if (m_animationIndex < 0) (m_animationIndex, m_animationTime, m_targetAnimationIndex, m_inTransition) = (clip, 0f, -1, false);
            else if (m_inTransition)
            {
                if (clip == m_targetAnimationIndex)
                {
                    m_nextTargetAnimationIndex = -1;
                    return;
                }
                // the fade that is running goes on with the new length and speed
                (m_nextTargetAnimationIndex, m_nextTransitionTime, m_nextLooping, m_nextSpeedScale) = (clip, transitionTime, looping, speedScale);
            }
            else
            {
                m_targetAnimationIndex = clip;
                if (clip == m_animationIndex)
                {
                    (m_loopingLastAnim, m_looping) = (m_looping, looping);
                    return;
                }
            }
            (m_transitionTime, m_loopingLastAnim, m_looping, m_speedScale) = (transitionTime, m_looping, looping, speedScale);
        }

        /// <summary>One step of the worker. A fade may end and the next begin within it.</summary>
        /// <returns>Whether a clip that does not loop blends into its last frame.</returns>
        bool Play(InstancedSkinnedMesh.Instance shown, float deltaTime)
        {
            var clips = animationDataSet!.m_animationData;
            while (true)
            {
                if (!m_inTransition && m_nextTargetAnimationIndex >= 0)
                {
                    var next = m_nextTargetAnimationIndex;
                    m_nextTargetAnimationIndex = -1;
                    Request(next, m_nextLooping, m_nextTransitionTime, m_nextSpeedScale);
                }
                m_animationTime += deltaTime * m_speedScale;
                if (m_inTransition)
                {
                    if (m_animationTime < m_transitionTime)
                    {
                        (shown.m_idxAnimation1, shown.m_currentFrame1) = (m_targetAnimationIndex, 0);
                        shown.m_interpulationFactor = m_animationTime / m_transitionTime;
                        return false;
                    }
                    deltaTime = m_animationTime - m_transitionTime;
                    (m_animationIndex, m_targetAnimationIndex, m_animationTime, m_inTransition) = (m_targetAnimationIndex, -1, 0f, false);
                    continue;
                }

                var count = FramesOf(m_animationIndex);
                var hasTarget = m_targetAnimationIndex != m_animationIndex && FramesOf(m_targetAnimationIndex) > 0;
                if (count == 0)
                {
                    // a clip that is missing leaves the figure as it stands, until there is another
                    if (!hasTarget) return m_animationFinished;
                    (m_animationIndex, m_targetAnimationIndex, m_animationTime) = (m_targetAnimationIndex, -1, 0f);
                    continue;
                }
                var at = m_animationTime * AnimationDataSet.AniFramePerSec;
                var fades = hasTarget && at != shown.m_currentFrame1;
                at = (fades ? m_loopingLastAnim : m_looping) ? Maths.Repeat(at, count) : Math.Min(at, count - 1);
                var frame = Math.Min((int)at, count - 1);
                (shown.m_idxAnimation0, shown.m_currentFrame0) = (m_animationIndex, frame);
                if (fades)
                {
                    (m_inTransition, m_animationTime) = (true, 0f);
                    deltaTime = (at - frame) / AnimationDataSet.AniFramePerSec;
                    continue;
                }
                var last = !m_looping && frame >= count - 1;
                (shown.m_idxAnimation1, shown.m_currentFrame1) = (m_animationIndex, last ? frame : (frame + 1) % count);
                shown.m_interpulationFactor = at - frame;
                return !m_looping && shown.m_currentFrame1 == count - 1;
            }

            int FramesOf(int clip) => (uint)clip < (uint)clips.Length ? clips[clip].m_frames.Length : 0;
        }
    }
}
