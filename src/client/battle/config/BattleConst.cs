using System.Globalization;

namespace Trelm.Battle;

/// <summary>Constants for battles, and for the bars and numbers above units.</summary>
public static class BattleConst
{
    /// <summary>The hints that scripts show during a battle: a heavy hit, and a finished emplacement of guns.</summary>
    public enum BattleTipType { BreakDown = 1, Deployed }

    /// <summary>The styles in which damage and healing are shown as numbers.</summary>
    public enum DamageNumType
    {
        eNormal = 1,

        /// <summary>Damage by weapons that fire many shots in a short time, such as rifles.</summary>
        eFast,

        /// <summary>Damage by an officer's skill.</summary>
        eSkillDamage,

        /// <summary>Healing by an officer's skill.</summary>
        eSkillRecover,
    }

    /// <summary>The state of health of a unit, which decides the colour of its bar.</summary>
    public enum E_HeadBarColor { none, well, injury, agony }

    /// <summary>Resource id of the ring that shows the range of guns.</summary>
    public const string StrFxArtilleryAttackRange = "Artillery_Attack_Range";

    /// <summary>Position of the ring that shows the range of guns, relative to their troop.</summary>
    public static readonly Vector3 Vec3ArtilleryARPos = new(0f, 0.1f, 0f);

    /// <summary>The colours of a bar, one for each state of health.</summary>
    public static readonly Color ColHeadBarWell = new(0.922f, 0.922f, 0.922f);

    /// <inheritdoc cref="ColHeadBarWell"/>
    public static readonly Color ColHeadBarInjury = new(1f, 0.749f, 0.318f);

    /// <inheritdoc cref="ColHeadBarWell"/>
    public static readonly Color ColHeadBarAgony = new(0.925f, 0.275f, 0.22f);

    /// <summary>A unit is in the state "well" while it has more than this part of its hit points.</summary>
    public const float FHeadBarWell = 0.6f;

    /// <summary>
    /// A unit that is no longer "well" is in the state "injury" while it has more than this part of its hit points. After that, it is in
    /// the state "agony".
    /// </summary>
    public const float FHeadBarInjury = 0.2f;

    /// <summary>Rotation of the signs above the map.</summary>
    public static readonly Quaternion Default3DRot = Rotation.Euler(50f, -90f, 0f);

    /// <summary>The places for the guns in an emplacement, relative to the middle of their troop.</summary>
    public static readonly Vector3[] Vec3ArtilleryEmbattle =
    [
        new(0.09f, 0f, 0.34f), new(0.09f, 0f, -0.71f), new(-0.78f, 0f, -0.74f), new(-0.78f, 0f, 0.42f),
        new(1.18f, 0f, 0.33f), new(1.18f, 0f, -0.62f), new(0.19f, 0f, 1.16f), new(0.19f, 0f, -1.43f),
    ];

    /// <summary>Seconds that the bar of a figure or building stays visible after a hit.</summary>
    public const float fUnitHpDisappearTime = 20f, fBuildingHpDisappearTime = 10f;

    /// <summary>
    /// Seconds between two damage numbers above a troop or building. Each number is the sum of all damage since the last one.
    /// </summary>
    public const float fTroopHBDamageInterval = 1f, fBuildingHBDamageInterval = 1f;

    /// <summary>Position of the damage numbers for the main base, relative to the building.</summary>
    public static readonly Vector3 vec3MainBaseCenterOffset = new(2.68f, 0f, 1.5f);

    /// <summary>
    /// Offsets that keep the damage numbers of several troops apart while they are in the same garrison. The first offset is for the
    /// player's army 1, and the last one for army 5.
    /// </summary>
    public static readonly Vector3[] Vec3GarrisonDamageNumOffset =
        [new(4.85f, 0f, -0.75f), new(6.09f, 0f, -0.12f), new(6.93f, 0f, 1.07f), new(6.16f, 0f, 2.62f), new(5.58f, 0f, 3.75f)];

    /// <summary>Distance from the middle of a bunker at which shots hit it.</summary>
    public const float fInfantryBunkerRadius = 0.9f;

    /// <summary>Lowest and greatest height at which shots hit a bunker.</summary>
    public const float fInfantryBunkerHeightMin = 0.5f, fInfantryBunkerHeightMax = 0.9f;

    /// <summary>Soldiers who are closer to the middle of their bunker than this have gone inside, and are hidden.</summary>
    public const float fInfantryBunkerInDisappearDist = 1f;

    /// <summary>The highest level of soldiers that has a badge. The lowest one is 1.</summary>
    public const int UnitLvCount = 6;

    /// <summary>Names of the pictures for the badges, from level 1 on.</summary>
    public static string[] spriteNameUnitLv { get; } =
        [.. Enumerable.Range(1, UnitLvCount)
            .Select(static level => string.Create(CultureInfo.InvariantCulture, $"UI_Common3_Armylv{level:D2}"))];

    /// <summary>Name of the picture for the badge of a level. Levels without a badge get that of level 1.</summary>
    public static string GetSpriteNameUnitLv(int level) => spriteNameUnitLv[level is >= 1 and <= UnitLvCount ? level - 1 : 0];

    /// <summary>Colours that tint enemy figures, for each kind of ground.</summary>
    public static readonly Color ColEnemyGrassland = new(0.34901962f, 0.37254903f, 0.4627451f), ColEnemySnow = new(0.514f, 0.553f, 0.573f),
        ColEnemyDesert = new(0.624f, 0.475f, 0.345f);
}
