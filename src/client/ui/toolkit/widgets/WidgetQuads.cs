using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>The quads of one widget, in its own space and in its panel's.</summary>
public sealed class WidgetQuads
{
    /// <summary>Edits a widget's share of the buffers after it was written.</summary>
    public delegate void CustomWrite(Span<Vector3> positions, Span<Vector2> uvs, Span<Color> colors);

    public readonly List<Vector3> verts = [];
    public readonly List<Vector2> uvs = [];
    public readonly List<Color> cols = [];

    /// <summary>With a pivot the normals lead from its place to each vertex, and shaders can scale around it.</summary>
    public Transform? pivot;
    public readonly List<Vector3> mRtpCenterNormals = [];
    public Vector4 mRtpcustomTangent;
    public Vector3 mRtpNormal;
    public Vector4 mRtpTan;
    public CustomWrite? onCustomWrite;

    internal readonly List<Vector3> panelVerts = [];

    int pivotAt;

    public bool hasVertices => verts.Count > 0;

    /// <summary>Sets the pivot and what the shader learns along with it.</summary>
    public void SetPivot(Transform? at, Vector4 told)
    {
        (pivot, mRtpcustomTangent) = (at, told);
        pivotAt = -1;
    }

    public void Clear()
    {
        verts.Clear();
        uvs.Clear();
        cols.Clear();
        panelVerts.Clear();
    }

    /// <summary>Whether the pivot has moved or changed since it was asked last.</summary>
    internal bool TakePivotChange()
    {
        var at = pivot.IsAlive() ? pivot.Version : 0;
        var isNew = at != pivotAt;
        pivotAt = at;
        return isNew;
    }

    internal void MoveToPanel(in Matrix toPanel, in Matrix worldToPanel, bool withNormals)
    {
        CollectionsMarshal.SetCount(panelVerts, verts.Count);
        var from = CollectionsMarshal.AsSpan(verts);
        var to = CollectionsMarshal.AsSpan(panelVerts);
        for (var i = 0; i < from.Length; i++) to[i] = toPanel.Point(from[i]);
        if (!withNormals) return;

        mRtpNormal = toPanel.Direction(-Vector3.UnitZ).Normalised();
        mRtpTan = new(toPanel.Direction(Vector3.UnitX).Normalised(), -1f);
        mRtpCenterNormals.Clear();
        if (!pivot.IsAlive()) return;
        var center = worldToPanel.Point(pivot.Position);
        foreach (var vertex in to) mRtpCenterNormals.Add(vertex - center);
    }

    internal void WriteNormals(Span<Vector3> normals, Span<Vector4> tangents)
    {
        if (!pivot.IsAlive())
        {
            normals.Fill(mRtpNormal);
            tangents.Fill(mRtpTan);
            return;
        }
        mRtpCenterNormals.CopyTo(normals);
        tangents.Fill(mRtpcustomTangent);
    }
}
