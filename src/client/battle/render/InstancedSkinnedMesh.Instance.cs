using System.Runtime.InteropServices;

namespace Trelm.Battle;

public sealed partial class InstancedSkinnedMesh
{
    /// <summary>The values with which this mesh is drawn for one figure: its place, pose, colour and turret.</summary>
    public sealed class Instance
    {
        /// <summary>The transform of the figure.</summary>
        public Matrix m_matrix = Matrix.Identity;

        /// <summary>Clip of the first pose. A figure is drawn between two poses, which may come from different clips.</summary>
        public int m_idxAnimation0;

        /// <summary>
        /// Frame in the clip <see cref="m_idxAnimation0"/> with the first of the two poses between which the figure is drawn.
        /// </summary>
        public int m_currentFrame0;

        /// <summary>Clip of the second pose.</summary>
        public int m_idxAnimation1;

        /// <summary>
        /// Frame in the clip <see cref="m_idxAnimation1"/> with the second of the two poses between which the figure is drawn.
        /// </summary>
        public int m_currentFrame1;

        /// <summary>Position between the two poses: 0 shows the first, 1 the second.</summary>
        public float m_interpulationFactor;

        public readonly List<Attachment> m_attachments = new(2);

        /// <summary>Tint (XYZ) and opacity (W).</summary>
        public Vector4 m_color = Vector4.One;

        /// <summary>How grey the figure is, from 0 (normal colours) to 1.</summary>
        public float m_gray;

        /// <summary>
        /// The band of light that rises over the figure: X shifts its movement in time, and Y is 0 for no band, 1 after a level-up and 2
        /// during a recovery. Z is 1 for an enemy, which is drawn with weaker colours. W is not used.
        /// </summary>
        public Vector4 m_parameters_3;

        /// <summary>Rotation of the turret in radians.</summary>
        public float mainWeaponAngle;

        /// <summary>How far an explosion has thrown the turret from its place, in the space of the model.</summary>
        public Vector3 mainWeaponLocalPosOffset;

        /// <summary>Resets all values for the next use of this pooled object.</summary>
        public void Init()
        {
            m_matrix = Matrix.Identity;
            m_idxAnimation0 = m_currentFrame0 = m_idxAnimation1 = m_currentFrame1 = 0;
            m_interpulationFactor = 0f;
            m_attachments.Clear();
            m_color = Vector4.One;
            m_gray = mainWeaponAngle = 0f;
            m_parameters_3 = default;
            mainWeaponLocalPosOffset = default;
        }

        /// <summary>Copies the poses from another mesh of the same figure.</summary>
        public void CopyAnimationInfo(Instance other)
        {
            m_idxAnimation0 = other.m_idxAnimation0;
            m_currentFrame0 = other.m_currentFrame0;
            m_idxAnimation1 = other.m_idxAnimation1;
            m_currentFrame1 = other.m_currentFrame1;
            m_interpulationFactor = other.m_interpulationFactor;
        }

        /// <summary>Copies all values except for the poses.</summary>
        internal void CopyValues(Instance other)
        {
            m_matrix = other.m_matrix;
            m_color = other.m_color;
            m_gray = other.m_gray;
            m_parameters_3 = other.m_parameters_3;
            mainWeaponAngle = other.mainWeaponAngle;
            mainWeaponLocalPosOffset = other.mainWeaponLocalPosOffset;
            // PERF: Skip the lists of a figure that carries nothing.
            if (m_attachments.Count == 0 && other.m_attachments.Count == 0) return;
            m_attachments.Clear();
            m_attachments.AddRange(CollectionsMarshal.AsSpan(other.m_attachments));
        }

        /// <summary>A rigid mesh that the figure carries on one of its bones.</summary>
        public struct Attachment
        {
            /// <summary>Index in <see cref="InstancedSkinnedMesh.m_attachments"/>.</summary>
            public int m_attachmentIndex;

            /// <summary>Index of the bone. With a negative value, the attachment is not drawn.</summary>
            public int m_boneIndex;

            /// <summary>The transform of the attachment relative to its bone.</summary>
            public Matrix m_additionalTransform;

            /// <summary>The transform of the bone in the space of the model.</summary>
            public Matrix m_localMatrix;
        }
    }
}
