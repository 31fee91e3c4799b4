namespace Trelm.Battle;

public sealed partial class AnimationDataSet
{
    /// <summary>A baked clip.</summary>
    public sealed class AnimationData
    {
        public string m_name = "";
        public Frame[] m_frames = [];

        /// <summary>Where a pose begins in the texture: column and row.</summary>
        public struct Frame(float column, float row)
        {
            public Vector2 m_animationTextureCoords = new(column, row);
        }
    }
}
