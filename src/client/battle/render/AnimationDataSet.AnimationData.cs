namespace Trelm.Battle;

public sealed partial class AnimationDataSet
{
    /// <summary>An animation clip after baking: its name and its frames.</summary>
    public sealed class AnimationData
    {
        public string m_name = "";
        public Frame[] m_frames = [];

        /// <summary>A baked frame: the pose of all bones, which is stored in the animation texture.</summary>
        public struct Frame(float column, float row)
        {
            /// <summary>Column and row of the texture at which the pose begins.</summary>
            public Vector2 m_animationTextureCoords = new(column, row);
        }
    }
}
