namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>
    /// Plays the clips of a figure. To change the clip, the figure fades from the current frame, which stops, to the first frame of the
    /// next clip. A clip that is requested during a fade has to wait until the fade has ended.
    /// </summary>
    public partial class Character
    {
        /// <summary>Duration of a fade in seconds, until a request sets another one.</summary>
        const float DefaultTransition = 0.2f;

        /// <summary>The current clip, or -1 before the first one.</summary>
        int m_animationIndex = -1;

        /// <summary>The clip to which the figure fades, or -1.</summary>
        int m_targetAnimationIndex = -1;

        /// <summary>The clip that was requested during a fade and waits for its end, or -1.</summary>
        int m_nextTargetAnimationIndex = -1;

        /// <summary>Position in the current clip in seconds or, during a fade, the seconds since the fade began.</summary>
        float m_animationTime;

        /// <summary>Duration of the fade in seconds.</summary>
        float m_transitionTime = 1f;

        /// <summary>Factor for the speed of the clips.</summary>
        float m_speedScale = 1f;

        /// <summary>True when the clip that was requested last loops.</summary>
        bool m_looping = true;

        /// <summary>
        /// True when the clip before the requested one loops. A fade needs this to find the frame at which the earlier clip stops.
        /// </summary>
        bool m_loopingLastAnim = true;

        /// <summary>True during a fade.</summary>
        bool m_inTransition;
        bool m_animationFinished;

        // The parameters of the clip that waits for the end of a fade.

        float m_nextTransitionTime = DefaultTransition, m_nextSpeedScale = 1f;
        bool m_nextLooping;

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

        /// <summary>Changes to another clip with a fade. If a fade is already running, the new one starts after it.</summary>
        /// <param name="transitionTime">Seconds of the fade.</param>
        public void PlayAnimation(int clip, bool looping, float transitionTime, float speedScale)
        {
            // For an index that is too large, this call logs an error. Do this here, because the worker thread ignores such a clip
            // silently.
            if (clip >= animationDataSet?.animationCount) animationDataSet.GetAnimationData(clip);
            lock (gate) Request(clip, looping, transitionTime, speedScale);
        }

        /// <summary>Plays a clip from any position, without a fade.</summary>
        /// <param name="percent">
        /// Position in the clip at which it starts, from 0 to 1. This is exact only at normal speed, which the client always uses. At
        /// double speed, 0.5 starts the clip after a quarter.
        /// </param>
        public void PlayAnimationPercent(int clip, bool looping, float percent, float speedScale)
        {
            if (animationDataSet is not { } data || (uint)clip >= (uint)data.animationCount) return;
            var validPercent = percent is >= 0f and <= 1f ? percent : 0f;
            var startFrame = validPercent * data.GetFrameCount(clip);
            lock (gate)
            {
                m_animationIndex = clip;
                m_targetAnimationIndex = -1;
                m_inTransition = false;
                m_transitionTime = 0f;
                m_loopingLastAnim = m_looping;
                m_looping = looping;
                m_speedScale = speedScale;
                m_animationTime = speedScale == 0f ? 0f : startFrame / (speedScale * AnimationDataSet.AniFramePerSec);
            }
        }

        /// <summary>
        /// Forgets all clips, as if none had been started, and resets their speed, looping and fade time to the values of a new character.
        /// </summary>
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

        /// <summary>
        /// Sets the clip to which <see cref="Play"/> fades next, or remembers the clip while another fade is running. For the clip that is
        /// already playing, only the looping changes.
        /// </summary>
        void Request(int clip, bool looping, float transitionTime, float speedScale)
        {
            var isFirstClip = m_animationIndex < 0;
            if (isFirstClip)
            {
                m_animationIndex = clip;
                m_animationTime = 0f;
                m_targetAnimationIndex = -1;
                m_inTransition = false;
            }
            else if (m_inTransition)
            {
                if (clip == m_targetAnimationIndex)
                {
                    // The figure is already fading to this clip, so forget the one that would have followed.
                    m_nextTargetAnimationIndex = -1;
                    return;
                }
                // Remember the request. Play repeats it when the running fade has ended.
                m_nextTargetAnimationIndex = clip;
                m_nextTransitionTime = transitionTime;
                m_nextLooping = looping;
                m_nextSpeedScale = speedScale;
            }
            else
            {
                m_targetAnimationIndex = clip;
                if (clip == m_animationIndex)
                {
                    // The clip is already playing, so it continues at its own speed and without a fade.
                    m_loopingLastAnim = m_looping;
                    m_looping = looping;
                    return;
                }
            }
            // These values also apply to a fade that is already running. A shorter duration ends it sooner, so the new clip starts sooner.
            m_transitionTime = transitionTime;
            m_loopingLastAnim = m_looping;
            m_looping = looping;
            m_speedScale = speedScale;
        }

        /// <summary>
        /// Advances the animation and writes the resulting poses. A fade can end and the next one begin within one call. Called on the
        /// worker thread.
        /// </summary>
        /// <returns>True when a clip that does not loop shows its last frame, or already blends into this frame.</returns>
        bool Play(InstancedSkinnedMesh.Instance shown, float deltaTime)
        {
            var clips = animationDataSet!.m_animationData;
            while (true)
            {
                if (!m_inTransition && m_nextTargetAnimationIndex >= 0)
                {
                    var nextClip = m_nextTargetAnimationIndex;
                    m_nextTargetAnimationIndex = -1;
                    Request(nextClip, m_nextLooping, m_nextTransitionTime, m_nextSpeedScale);
                }
                m_animationTime += deltaTime * m_speedScale;
                if (m_inTransition)
                {
                    var isFadeRunning = m_animationTime < m_transitionTime;
                    if (isFadeRunning)
                    {
                        shown.m_idxAnimation1 = m_targetAnimationIndex;
                        shown.m_currentFrame1 = 0;
                        shown.m_interpulationFactor = m_animationTime / m_transitionTime;
                        return false;
                    }
                    // The fade has ended. Play the new clip for the time that has passed since then.
                    deltaTime = m_animationTime - m_transitionTime;
                    m_animationIndex = m_targetAnimationIndex;
                    m_targetAnimationIndex = -1;
                    m_animationTime = 0f;
                    m_inTransition = false;
                    continue;
                }

                var frameCount = FrameCountOf(m_animationIndex);
                var hasTarget = m_targetAnimationIndex != m_animationIndex && FrameCountOf(m_targetAnimationIndex) > 0;
                if (frameCount == 0)
                {
                    // The current clip is missing in this model. The figure keeps its pose until there is another clip.
                    if (!hasTarget) return m_animationFinished;
                    m_animationIndex = m_targetAnimationIndex;
                    m_targetAnimationIndex = -1;
                    m_animationTime = 0f;
                    continue;
                }

                // The position is in frames. Its fraction blends the current frame with the next one.
                var position = m_animationTime * AnimationDataSet.AniFramePerSec;
                // A clip that has reached exactly the next frame first shows this frame. The fade then starts in the next update.
                var isExactlyAtNextFrame = position == shown.m_currentFrame1;
                var startsFade = hasTarget && !isExactlyAtNextFrame;
                // A fade starts from the earlier clip, but m_looping already belongs to the requested one.
                var isLooping = startsFade ? m_loopingLastAnim : m_looping;
                position = isLooping ? Maths.Repeat(position, frameCount) : Math.Min(position, frameCount - 1);
                var frame = Math.Min((int)position, frameCount - 1);
                shown.m_idxAnimation0 = m_animationIndex;
                shown.m_currentFrame0 = frame;
                if (startsFade)
                {
                    // The fade began when the current frame was reached, so it has already run for the time since then.
                    m_inTransition = true;
                    m_animationTime = 0f;
                    deltaTime = (position - frame) / AnimationDataSet.AniFramePerSec;
                    continue;
                }

                var isAtEnd = !m_looping && frame >= frameCount - 1;
                var nextFrame = isAtEnd ? frame : (frame + 1) % frameCount;
                shown.m_idxAnimation1 = m_animationIndex;
                shown.m_currentFrame1 = nextFrame;
                shown.m_interpulationFactor = position - frame;
                return !m_looping && nextFrame == frameCount - 1;
            }

            // Returns 0 for a clip that does not exist.
            int FrameCountOf(int clip) => (uint)clip < (uint)clips.Length ? clips[clip].m_frames.Length : 0;
        }
    }
}
