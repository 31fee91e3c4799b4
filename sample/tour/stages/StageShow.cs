using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>
/// Starts parts of the user interface that scripts start in the real game: officers, cards, flags, an animated figure and blurred pictures.
/// </summary>
sealed class StageShow : Component
{
    /// <summary>A flag, with the emblem and the colours that it gets.</summary>
    public sealed class Flag
    {
        public GuildFlagMatRender? cloth;
        public Texture? emblem;
        public Color color, background;
    }

    /// <summary>A picture that is blurred.</summary>
    public sealed class Blur
    {
        public TextureBlurComponent? picture;

        /// <summary>How much the picture is blurred, from 0 to 1.</summary>
        public float strength;
    }

    public List<OfficerRenderTexture> officers = [];
    public List<CardResearchAnimCtrl> cards = [];
    public List<Flag> flags = [];
    public List<Blur> blurs = [];

    /// <summary>Shows <see cref="figure"/>: it draws the animated figure into a texture.</summary>
    public NPCCharacterAnimCtrl? figures;

    /// <summary>The figure to draw.</summary>
    public GameObject? figure;

    /// <summary>Starts all displays. The cards are dark at first and become bright after a moment.</summary>
    protected override void OnStarted()
    {
        foreach (var officer in officers) officer.StartSetRenderTexture();
        foreach (var flag in flags)
        {
            flag.cloth!.SetMatMaskTexture(flag.emblem);
            flag.cloth.SetMatMaskTextureColor(flag.color, flag.background);
        }
        foreach (var blur in blurs)
        {
            blur.picture!.InitTextures();
            blur.picture.SetLerp(blur.strength);
        }
        if (figures is not null)
        {
            figures.SetCurShowAnimCharacterObj(figure);
            figures.StarPlayAnimCharacterMeshRender();
        }
        foreach (var card in cards) card.SetToDark();
        After(0.8f, () => cards.ForEach(static card => card.PlayToBright()));
    }
}
