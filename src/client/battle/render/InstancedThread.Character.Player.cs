namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>
    /// Plays the clips of a figure. When the clip changes, the frame that is shown stands still and fades to the first frame of the next
    /// clip. A clip that is requested during a fade starts after it.
    /// </summary>
    public partial class Character
    {
        const float DefaultTransition = 0.2f;

        int m_animationIndex = -1, m_targetAnimationIndex = -1, m_nextTargetAnimationIndex = -1;

        /// <summary>Position in the current clip in seconds or, during a fade, the seconds since the fade began.</summary>
        float m_animationTime;
        float m_transitionTime = 1f, m_nextTransitionTime = DefaultTransition, m_speedScale = 1f, m_nextSpeedScale = 1f;
        bool m_looping = true, m_loopingLastAnim = true, m_nextLooping, m_inTransition, m_animationFinished;

        /// <summary>Index of the current clip, or -1 before the first one.</summary>
        public int animationIndex
        {
            get
            {
                lock (gate) return m_animationIndex;
            }
        }

        /// <summary>True when the last worker job has reached the end of a clip that does not loop.</summary>
        public bool animationFinished
        {
            get
            {
                lock (gate) return m_animationFinished;
            }
        }

        /// <summary>Fades to a clip. If a fade is already running, the new one starts after it.</summary>
        /// <param name="transitionTime">Seconds of the fade.</param>
        public void PlayAnimation(int clip, bool looping, float transitionTime, float speedScale)
        {
            // Log a clip index that is too large. The worker silently ignores it in every frame.
            if (clip >= animationDataSet?.animationCount) animationDataSet.GetAnimationData(clip);
            lock (gate) Request(clip, looping, transitionTime, speedScale);
        }

        /// <summary>Plays a clip from any position, without a fade.</summary>
        /// <param name="percent">Position in the clip at which it starts, from 0 to 1.</param>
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

        /// <summary>Forgets all clips, as if none had been started.</summary>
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

        /// <summary>Starts a fade to a clip, or remembers the clip while another fade is running.</summary>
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
                // The running fade continues, but the statement below gives it the length and speed of the new request.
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

        /// <summary>
        /// Advances the animation and writes the resulting poses. A fade can end and the next one begin within one call. Called on the
        /// worker thread.
        /// </summary>
        /// <returns>True when a clip that does not loop blends into its last frame or has reached it.</returns>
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
                    // The current clip is missing in this model. The figure keeps its pose until there is another clip.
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
