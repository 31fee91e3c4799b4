namespace Trelm.Battle;

public sealed partial class AnimationDataSet
{
    /// <summary>An animation clip after baking: its name and its frames.</summary>
    public sealed class AnimationData
    {
        public string m_name = "";
        public Frame[] m_frames = [];

        /// <summary>A baked frame. Its pose begins at this column and row of the animation texture.</summary>
        public struct Frame(float column, float row)
        {
            public Vector2 m_animationTextureCoords = new(column, row);
        }
    }
}
