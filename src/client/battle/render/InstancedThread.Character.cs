namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>The animated meshes of one figure, which play their clips together.</summary>
    public class Character
    {
        /// <summary>The bones and clips of its meshes; null before it has one.</summary>
        public AnimationDataSet? animationDataSet { get; private set; }

        public int meshCount => 0;

        /// <summary>It has meshes, and a clip was started.</summary>
        public bool isReady => false;

        /// <summary>The clip that is played; -1 before the first.</summary>
        public int animationIndex => -1;

        /// <summary>The last job came to the end of a clip that does not loop.</summary>
        public bool animationFinished => false;

        public void Init(string[] meshNames, Color clr) { }

        /// <summary>Gives the meshes back.</summary>
        public void OnRecycled() => animationDataSet = null;

        /// <summary>Null where the mesh could not be made.</summary>
        public InstancedSkinnedMesh? Mesh(int meshIndex) => null;

        /// <summary>Fades to a clip, right after the fade that is running.</summary>
        /// <param name="transitionTime">Seconds of the fade.</param>
        public void PlayAnimation(int clip, bool looping, float transitionTime, float speedScale) { }

        /// <summary>Jumps into a clip.</summary>
        /// <param name="percent">The part of the clip that is over, from 0 to 1.</param>
        public void PlayAnimationPercent(int clip, bool looping, float percent, float speedScale) { }

        /// <summary>As if no clip had been started.</summary>
        public void ClearCurrentAnim() { }

        /// <summary>A bone in the model's frame.</summary>
        public Matrix GetBoneTransform(int meshIndex, int boneIndex) => Matrix.Identity;

        public int GetTurretBoneIdx() => animationDataSet?.turretBoneIdx ?? -1;

        /// <summary>Whether a bone turns with the turret.</summary>
        public bool IsBoneIdxOffspringOfMainWeapon(int boneIndex) => false;

        /// <summary>Answers with the value set last, drawn or not.</summary>
        public Matrix GetMatrix(int meshIndex) => Matrix.Identity;

        public void SetMatrix(int meshIndex, in Matrix place) { }
        public void SetTransform(int meshIndex, Vector3 position, Quaternion rotation, Vector3 scale) { }

        /// <summary>Of all meshes.</summary>
        /// <param name="angle">In radians.</param>
        public void SetMainWeaponAngle(float angle) { }

        /// <inheritdoc cref="SetMainWeaponAngle(float)"/>
        public void SetMainWeaponAngle(int meshIndex, float angle) { }

        /// <summary>Throws the turret off its place, in the model's frame.</summary>
        public void SetMainWeaponLocalPosOffset(Vector3 offset) { }

        /// <param name="amount">From 0 to 1.</param>
        public void SetGray(float amount) { }

        /// <summary>The light that runs over the figure; only x and y count.</summary>
        public void SetScanParam(Vector4 scan) { }

        /// <summary>Makes an enemy less colourful.</summary>
        public void SetEnemyDesaturate(bool isEnemy) { }

        public void SetMeshAlpha(float alpha) { }

        /// <summary>Lets go of all that the mesh carries.</summary>
        public void ResetAttachment(int meshIndex) { }

        public void AddAttachment(int meshIndex, in Matrix additionalTransform, int attachmentIndex, int boneIndex) { }
    }
}
