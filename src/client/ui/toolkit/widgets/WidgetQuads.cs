using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>
/// The quads of one widget, both in the widget's own space and in the space of its panel. If the panel asks for it, the vertices also have
/// normals and tangents, for shaders that light the widget, or scale it around a pivot depending on the height of the camera.
/// </summary>
public sealed class WidgetQuads
{
    /// <summary>Changes the vertices of a widget after they were copied to the buffers of its batch.</summary>
    public delegate void CustomWrite(Span<Vector3> positions, Span<Vector2> uvs, Span<Color> colors);

    public readonly List<Vector3> verts = [];
    public readonly List<Vector2> uvs = [];
    public readonly List<Color> cols = [];

    /// <summary>
    /// Optional object around which the shader scales the widget, depending on the height of the camera. It can be the centre of a group of
    /// widgets. It has nothing to do with <see cref="Widget.pivot"/>.
    /// </summary>
    public Transform? pivot;

    /// <summary>For each vertex the vector from the pivot to it. With a pivot, the vertices carry these vectors as their normals.</summary>
    public readonly List<Vector3> mRtpCenterNormals = [];

    /// <summary>
    /// Settings for scaling around the pivot. X and Y are two camera heights, and the fraction of each is the scale at this height, divided
    /// by 100: with 200.02, the scale is 2 at a height of 200. Z and W are the camera heights at which the widget begins to fade out and is
    /// invisible. With a pivot, all vertices carry these settings as their tangent.
    /// </summary>
    public Vector4 mRtpcustomTangent;

    /// <summary>
    /// The direction that the widget faces, for shaders that light it. All vertices have this normal while <see cref="pivot"/> is null.
    /// With a pivot, they have <see cref="mRtpCenterNormals"/> instead.
    /// </summary>
    public Vector3 mRtpNormal;

    /// <summary>
    /// The direction from the left to the right side of the widget, for shaders that light it. All vertices have this tangent while
    /// <see cref="pivot"/> is null. With a pivot, they have <see cref="mRtpcustomTangent"/> instead.
    /// </summary>
    public Vector4 mRtpTan;
    public CustomWrite? onCustomWrite;

    /// <summary>The vertices in the space of the panel, as they are copied to the vertex buffer.</summary>
    internal readonly List<Vector3> panelVerts = [];

    /// <summary>Version of the pivot at the last call of <see cref="TakePivotChange"/>.</summary>
    int pivotVersion;

    public bool hasVertices => verts.Count > 0;

    /// <summary>Lets the shader scale the widget around an object and fade it out, depending on the height of the camera.</summary>
    /// <param name="settings">
    /// Two camera heights with the scales at these heights, and the two heights between which the widget fades out. The format is described
    /// at <see cref="mRtpcustomTangent"/>.
    /// </param>
    public void SetPivot(Transform? newPivot, Vector4 settings)
    {
        pivot = newPivot;
        mRtpcustomTangent = settings;
        pivotVersion = -1;
    }

    public void Clear()
    {
        verts.Clear();
        uvs.Clear();
        cols.Clear();
        panelVerts.Clear();
    }

    /// <summary>Returns true if the pivot was moved or replaced since the last call.</summary>
    internal bool TakePivotChange()
    {
        var newVersion = pivot.IsAlive() ? pivot.Version : 0;
        var hasChanged = newVersion != pivotVersion;
        pivotVersion = newVersion;
        return hasChanged;
    }

    /// <summary>Converts the vertices to the space of the panel, and updates the normals if the panel needs them.</summary>
    internal void MoveToPanel(in Matrix toPanel, in Matrix worldToPanel, bool withNormals)
    {
        CollectionsMarshal.SetCount(panelVerts, verts.Count);
        var from = CollectionsMarshal.AsSpan(verts);
        var to = CollectionsMarshal.AsSpan(panelVerts);
        for (var i = 0; i < from.Length; i++) to[i] = toPanel.Point(from[i]);
        if (!withNormals) return;

        // A widget faces the negative z direction, and the u axis of its texture runs along x. The shader finds the v axis as the cross
        // product of normal and tangent, multiplied by the fourth component of the tangent. With -1, this axis points up.
        mRtpNormal = toPanel.Direction(-Vector3.UnitZ).Normalised();
        mRtpTan = new(toPanel.Direction(Vector3.UnitX).Normalised(), -1f);
        mRtpCenterNormals.Clear();
        if (!pivot.IsAlive()) return;
        // The shader scales the widget around the pivot object. For this it needs the vector from the object to each vertex, which it
        // gets instead of the normal.
        var center = worldToPanel.Point(pivot.Position);
        foreach (var vertex in to) mRtpCenterNormals.Add(vertex - center);
    }

    /// <summary>Copies the normals and tangents to the vertex buffers of the batch.</summary>
    internal void WriteNormals(Span<Vector3> normals, Span<Vector4> tangents)
    {
        // Without a pivot, the normal and the tangent say how the widget is turned, as shaders that light it expect.
        if (!pivot.IsAlive())
        {
            normals.Fill(mRtpNormal);
            tangents.Fill(mRtpTan);
            return;
        }
        // With a pivot, the shader scales the widget around this object, depending on the height of the camera. It reads the vector from
        // the pivot to each vertex from the normals, and the camera heights with their scales from the tangents.
        mRtpCenterNormals.CopyTo(normals);
        tangents.Fill(mRtpcustomTangent);
    }
}
