using System.Runtime.InteropServices;

namespace Trelm.Battle;

public sealed partial class InstancedSkinnedMesh
{
    /// <summary>One mesh of one figure.</summary>
    public sealed class Instance
    {
        public Matrix m_matrix = Matrix.Identity;

        /// <summary>The two poses between which it is, by clip and frame, and how far from the first to the second.</summary>
        public int m_idxAnimation0, m_currentFrame0, m_idxAnimation1, m_currentFrame1;
        public float m_interpulationFactor;

        public readonly List<Attachment> m_attachments = new(2);
        public Vector4 m_color = Vector4.One;

        /// <summary>From 0 to 1.</summary>
        public float m_gray;

        /// <summary>The light that runs over it in x and y; 1 in z for an enemy, who is less colourful.</summary>
        public Vector4 m_parameters_3;

        /// <summary>The turret's angle in radians, and how far it was thrown in the model's frame.</summary>
        public float mainWeaponAngle;
        public Vector3 mainWeaponLocalPosOffset;

        /// <summary>As new.</summary>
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

        /// <summary>Takes the poses of another mesh of the same figure.</summary>
        public void CopyAnimationInfo(Instance other)
        {
            (m_idxAnimation0, m_currentFrame0) = (other.m_idxAnimation0, other.m_currentFrame0);
            (m_idxAnimation1, m_currentFrame1) = (other.m_idxAnimation1, other.m_currentFrame1);
            m_interpulationFactor = other.m_interpulationFactor;
        }

        /// <summary>Takes everything but the poses.</summary>
        internal void CopyValues(Instance other)
        {
            (m_matrix, m_color, m_gray, m_parameters_3) = (other.m_matrix, other.m_color, other.m_gray, other.m_parameters_3);
            (mainWeaponAngle, mainWeaponLocalPosOffset) = (other.mainWeaponAngle, other.mainWeaponLocalPosOffset);
            if (m_attachments.Count == 0 && other.m_attachments.Count == 0) return;
            m_attachments.Clear();
            m_attachments.AddRange(CollectionsMarshal.AsSpan(other.m_attachments));
        }

        /// <summary>What the figure carries on a bone.</summary>
        public struct Attachment
        {
            /// <summary>Which of the mesh's attachments it is.</summary>
            public int m_attachmentIndex;

            /// <summary>Below 0 it is not drawn.</summary>
            public int m_boneIndex;

            /// <summary>Its place on the bone, and the bone's in the model's frame.</summary>
            public Matrix m_additionalTransform, m_localMatrix;
        }
    }
}
