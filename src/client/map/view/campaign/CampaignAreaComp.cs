namespace Trelm.Map;

/// <summary>An area of the campaign: its ground and the lines from it, which take colours, and a truck that drives in for a while.</summary>
[Exposed]
public sealed class CampaignAreaComp : Component
{
    /// <summary>The last of so many places is for a building.</summary>
    const int PlacesWithBuilding = 4;

    const float TruckSpeed = 0.5f, TruckRest = 0.2f;

    /// <summary>Where units stand.</summary>
    public List<Transform> areaUnitList = [];

    public MeshRenderer? areaMesh;

    /// <summary>Where the scripts drop units.</summary>
    public Transform? dropTrans;
    public Animation? truckAnim;
    public GameObject? buildingHoldFX;

    /// <summary>Where a new colour begins to spread, in the area's own units.</summary>
    public float MatAnimFieldPosX, MatAnimFieldPosZ;

    /// <summary>Follows the place of the area while nothing is played.</summary>
    public bool isUpdateInEditor;

    [NonSerialized] public PropertyBlock areaPB = new();
    [NonSerialized] public List<CampaignLineComp> m_AreaLineMesh = new(8);
    [NonSerialized] public MeshRenderer? BuildingMesh;
    [NonSerialized] public Animation? areaAnim;

    /// <summary>Seconds that the truck stays.</summary>
    [NonSerialized] public float AnimTime;

    Routine? closeAnimCor;

    public void Start() => InitData();

    public void Update()
    {
        if (!App.IsPlaying && isUpdateInEditor) RefreshMatAnimProperty();
    }

    /// <summary>Lets the truck drive in, from its beginning.</summary>
    public void PlaytruckAnim()
    {
        ResetTruckAnim();
        if (truckAnim == null || !Object.ActiveInHierarchy) return;
        truckAnim.Object.SetActive(true);
        closeAnimCor = Run(HideTruck());
    }

    public void ResetTruckAnim()
    {
        if (truckAnim == null || !Object.ActiveInHierarchy || closeAnimCor is null) return;
        closeAnimCor.Stop();
        closeAnimCor = null;
        truckAnim.Object.SetActive(false);
    }

    /// <summary>Tells the ground and all lines where a new colour begins to spread.</summary>
    public void RefreshMatAnimProperty()
    {
        SetOrigin();
        if (App.IsPlaying) areaPB.SetFloat(MapShader.Scale, 0f);
        if (areaMesh != null) areaMesh.SetBlock(areaPB);
        foreach (var line in m_AreaLineMesh)
            if (line.render != null) line.render.SetBlock(areaPB);
    }

    /// <param name="vertColPow">The higher, the thinner its edge.</param>
    public void SetAreaMeshPropertyBlock(Color color, float vertColPow)
    {
        if (areaMesh == null) return;
        SetColor(color);
        areaPB.SetFloat(MapShader.VertexColPow, vertColPow);
        areaMesh.SetBlock(areaPB);
    }

    public void SetLinePropertyBlock(int LineIndex, Color color)
    {
        if ((uint)LineIndex >= (uint)m_AreaLineMesh.Count || m_AreaLineMesh[LineIndex] is not { } line || line.render == null) return;
        SetColor(color);
        line.render.SetBlock(areaPB);
    }

    protected override void OnStarted() => Start();
    protected override void OnFrame() => Update();

    void InitData()
    {
        m_AreaLineMesh.Clear();
        foreach (var line in Object.GetAllBelow<CampaignLineComp>())
        {
            (line.render, line.lineAnim) = (line.Get<MeshRenderer>(), line.Get<Animation>());
            m_AreaLineMesh.Add(line);
        }
        if (areaUnitList is { Count: PlacesWithBuilding } && areaUnitList[^1] is var place && place != null) BuildingMesh = place.Get<MeshRenderer>();
        if (truckAnim != null)
        {
            foreach (var state in truckAnim.States)
            {
                state.Speed = TruckSpeed;
                AnimTime = state.Length / TruckSpeed + TruckRest;
            }
            truckAnim.Object.SetActive(false);
        }
        if (areaMesh != null) areaAnim = areaMesh.Get<Animation>();
        if (buildingHoldFX != null) buildingHoldFX.SetActive(false);
    }

    IEnumerator<Wait> HideTruck()
    {
        yield return Wait.Seconds(AnimTime);
        truckAnim!.Object.SetActive(false);
    }

    void SetColor(Color color)
    {
        areaPB.Clear();
        SetOrigin();
        areaPB.SetFloat(MapShader.Scale, 0f);
        areaPB.SetColor(MapShader.Color1, color);
        areaPB.SetColor(MapShader.Color2, color);
    }

    void SetOrigin()
    {
        var (scale, place) = (Transform.WorldScale.X, Transform.Position);
        areaPB.SetFloat(MapShader.StartPosX, MatAnimFieldPosX * scale - place.X);
        areaPB.SetFloat(MapShader.StartPosZ, MatAnimFieldPosZ * scale - place.Z);
        areaPB.SetFloat(MapShader.MapScale, scale);
    }
}
