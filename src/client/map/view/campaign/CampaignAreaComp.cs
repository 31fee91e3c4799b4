namespace Trelm.Map;

/// <summary>
/// An area of the campaign map. It colours the area's ground and the lines that lead from it, and can show a truck that drives in for a
/// while.
/// </summary>
[Exposed]
public sealed class CampaignAreaComp : Component
{
    /// <summary>An area with this many places for units has a building on the last one.</summary>
    const int PlacesWithBuilding = 4;

    /// <summary>Speed at which the truck's animation is played, where 1 is the original speed.</summary>
    const float TruckSpeed = 0.5f;

    /// <summary>Seconds for which the truck stays visible after its animation.</summary>
    const float TruckRest = 0.2f;

    /// <summary>The places where units stand.</summary>
    public List<Transform> areaUnitList = [];

    public MeshRenderer? areaMesh;

    /// <summary>The place where the scripts drop units.</summary>
    public Transform? dropTrans;

    public Animation? truckAnim;
    public GameObject? buildingHoldFX;

    /// <summary>
    /// The point from which a new colour spreads over the area, in local units. Both coordinates are stored with the opposite sign: the
    /// value -10 stands for x = 10.
    /// </summary>
    public float MatAnimFieldPosX, MatAnimFieldPosZ;

    /// <summary>
    /// Updates the origin of the spreading colour in every frame while the game is not running, so that it follows the area in an editor.
    /// </summary>
    public bool isUpdateInEditor;

    /// <summary>Shader values for the ground and the lines. Each renderer copies them, so one block is enough.</summary>
    [NonSerialized] public PropertyBlock areaPB = new();

    /// <summary>The lines that lead from this area.</summary>
    [NonSerialized] public List<CampaignLineComp> m_AreaLineMesh = new(8);
    [NonSerialized] public MeshRenderer? BuildingMesh;
    [NonSerialized] public Animation? areaAnim;

    /// <summary>Seconds for which <see cref="PlaytruckAnim"/> shows the truck: the length of its animation and a short rest.</summary>
    [NonSerialized] public float AnimTime;

    /// <summary>Routine that hides the truck after its animation, or null.</summary>
    Routine? closeAnimCor;

    public void Start() => InitData();

    public void Update()
    {
        if (!App.IsPlaying && isUpdateInEditor) RefreshMatAnimProperty();
    }

    /// <summary>Plays the truck's animation from the beginning and hides the truck afterwards.</summary>
    public void PlaytruckAnim()
    {
        ResetTruckAnim();
        if (truckAnim == null || !Object.ActiveInHierarchy) return;
        truckAnim.Object.SetActive(true);
        closeAnimCor = Run(HideTruck());
    }

    /// <summary>Hides the truck at once.</summary>
    public void ResetTruckAnim()
    {
        if (truckAnim == null || !Object.ActiveInHierarchy || closeAnimCor is null) return;
        closeAnimCor.Stop();
        closeAnimCor = null;
        truckAnim.Object.SetActive(false);
    }

    /// <summary>Tells the materials of the ground and of all lines from which point a new colour spreads.</summary>
    public void RefreshMatAnimProperty()
    {
        SetColorOrigin();
        // A scale of 0 means that the new colour has not started to spread. Outside of the game, in an editor, the scale stays as it is.
        if (App.IsPlaying) areaPB.SetFloat(MapShader.Scale, 0f);
        if (areaMesh != null) areaMesh.SetBlock(areaPB);
        foreach (var line in m_AreaLineMesh)
            if (line.render != null) line.render.SetBlock(areaPB);
    }

    /// <summary>Colours the ground of the area.</summary>
    /// <param name="vertColPow">Exponent for the coloured edge of the area: higher values make the edge thinner.</param>
    public void SetAreaMeshPropertyBlock(Color color, float vertColPow)
    {
        if (areaMesh == null) return;
        FillBlock(color);
        areaPB.SetFloat(MapShader.VertexColPow, vertColPow);
        areaMesh.SetBlock(areaPB);
    }

    /// <summary>Colours one of the lines that lead from the area. An unknown index is ignored.</summary>
    public void SetLinePropertyBlock(int LineIndex, Color color)
    {
        if ((uint)LineIndex >= (uint)m_AreaLineMesh.Count) return;
        var line = m_AreaLineMesh[LineIndex];
        if (line is null || line.render == null) return;
        FillBlock(color);
        line.render.SetBlock(areaPB);
    }

    protected override void OnStarted() => Start();
    protected override void OnFrame() => Update();

    /// <summary>
    /// Finds the lines that lead from this area to others, the renderer of its building, and the animations. Hides the effect of the
    /// building, and the truck until <see cref="PlaytruckAnim"/> lets it drive in.
    /// </summary>
    void InitData()
    {
        m_AreaLineMesh.Clear();
        foreach (var line in Object.GetAllBelow<CampaignLineComp>())
        {
            line.render = line.Get<MeshRenderer>();
            line.lineAnim = line.Get<Animation>();
            m_AreaLineMesh.Add(line);
        }
        if (areaUnitList is { Count: PlacesWithBuilding })
        {
            // The last place is that of the building.
            var buildingPlace = areaUnitList[^1];
            if (buildingPlace != null) BuildingMesh = buildingPlace.Get<MeshRenderer>();
        }
        if (truckAnim != null)
        {
            // The truck is expected to have a single animation. If there are several, the time of the last one is used.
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

    /// <summary>Hides the truck when its time is over.</summary>
    IEnumerator<Wait> HideTruck()
    {
        yield return Wait.Seconds(AnimTime);
        truckAnim!.Object.SetActive(false);
    }

    /// <summary>Fills the shader values with a single colour, which covers the whole area.</summary>
    void FillBlock(Color color)
    {
        areaPB.Clear();
        SetColorOrigin();
        // A scale of 0 means that the new colour has not started to spread. The old and the new colour are the same here.
        areaPB.SetFloat(MapShader.Scale, 0f);
        areaPB.SetColor(MapShader.Color1, color);
        areaPB.SetColor(MapShader.Color2, color);
    }

    /// <summary>Sets the shader values that say from which point a new colour spreads.</summary>
    void SetColorOrigin()
    {
        // The shader expects the point in the world with the opposite sign. The fields already have the opposite sign, so only the position
        // of the area is negated.
        var scale = Transform.WorldScale.X;
        var position = Transform.Position;
        areaPB.SetFloat(MapShader.StartPosX, MatAnimFieldPosX * scale - position.X);
        areaPB.SetFloat(MapShader.StartPosZ, MatAnimFieldPosZ * scale - position.Z);
        areaPB.SetFloat(MapShader.MapScale, scale);
    }
}
