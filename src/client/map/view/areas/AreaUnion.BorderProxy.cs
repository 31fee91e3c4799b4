using Trelm.Foundation;

namespace Trelm.Map;

public sealed partial class AreaUnion
{
    /// <summary>A closed border, either around land of the territory or around a hole in this land.</summary>
    public sealed class BorderProxy : IReset, IDisposable
    {
        /// <summary>Bit field that stores <see cref="isAnimating"/> and <see cref="isBaseReachable"/>.</summary>
        public byte flags;

        /// <summary>
        /// The sides of nodes that form the loop, each packed by <see cref="AreaHelper.PackData"/>. Their order is that of a walk with the
        /// land of the territory on the right.
        /// </summary>
        public List<int>? border;

        /// <summary>The meshes of the loop, or null until the loop is drawn for the first time.</summary>
        public List<Mesh>? meshes;

        /// <summary>The rectangle of ground around the loop. The loop is only drawn while this rectangle is in view.</summary>
        public Vector2 boundsMin, boundsMax;

        /// <summary>True while an animation draws the loop.</summary>
        public bool isAnimating { get => BitSet.GetBit(flags, 0) != 0; set => BitSet.SetBit(ref flags, 0, value ? 1 : 0); }

        /// <summary>True when roads connect the land of the loop to a base.</summary>
        public bool isBaseReachable { get => BitSet.GetBit(flags, 1) != 0; set => BitSet.SetBit(ref flags, 1, value ? 1 : 0); }

        /// <summary>Draws the meshes of the loop. They have world coordinates, so they need no transformation.</summary>
        public void Draw(Material mat, PropertyBlock pb, CommandBuffer cb)
        {
            foreach (var mesh in meshes ?? []) cb.DrawMesh(mesh, Matrix.Identity, mat, block: pb);
        }

        /// <summary>Clears the loop when it is released to its pool.</summary>
        public void Reset()
        {
            if (border is not null)
            {
                border.Clear();
                BorderListPool.Instance.Release(border);
            }
            // This destroys the meshes, and sets the border to null, so that the released list is not used any more.
            Dispose();
            flags = 0;
        }

        public void Dispose()
        {
            foreach (var mesh in meshes ?? []) EngineObject.DestroyNow(mesh);
            meshes = null;
            border = null;
        }
    }

    public sealed class BorderProxyPool : ObjectPoolT<BorderProxy, BorderProxyPool>
    {
        public BorderProxyPool() : base(16) { }
    }

    /// <summary>Pool of the lists that hold the sides of a border. A list has to be cleared before it is released.</summary>
    public sealed class BorderListPool : ObjectPoolBaseT<List<int>, BorderListPool>
    {
        public BorderListPool() : base(4) { }

        public List<int> GetList(int cap)
        {
            var list = Get();
            list.EnsureCapacity(cap);
            return list;
        }
    }
}
