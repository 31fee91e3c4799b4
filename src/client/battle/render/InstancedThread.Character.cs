namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>An animated figure of many that are drawn at once. The place of its meshes; it has none yet, and so no bones or clips.</summary>
    public class Character
    {
        /// <summary>The bones and clips of its first mesh; null before it has one.</summary>
        public AnimationDataSet? animationDataSet { get; private set; }

        public void Init(string[] meshNames, Color clr) { }

        /// <summary>Gives the meshes back.</summary>
        public void OnRecycled() => animationDataSet = null;
    }

    /// <summary>One mesh of a figure. The place of its data; there is none yet.</summary>
    public class MeshInstance;
}
