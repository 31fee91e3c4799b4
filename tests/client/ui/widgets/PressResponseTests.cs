using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests components that react when a button is pressed or held, and the star rating of a unit.</summary>
public class PressResponseTests : DrawingTest
{
    readonly GameObject button = new("button");

    [Fact]
    public void Pressed_button_shows_an_object_and_another_picture()
    {
        var otherHandlerCalls = 0;
        UIEventListener.Get(button).onPress += (_, _) => otherHandlerCalls++;
        var glow = new GameObject("glow");
        var response = button.Add<UIBtnPressObjActiveCtrl>(response => response.targetGo = glow);
        var picture = glow.Add<UIImage>();
        button.Add<UIBtnPressHighlightCtrl>(response =>
        {
            response.targetPic = picture;
            response.pressPicName = "down";
            response.normalPicName = "up";
        });
        GameLoop.Step();
        Assert.False(glow.ActiveSelf);

        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal((true, "down"), (glow.ActiveSelf, picture.spriteName));
        MethodCalls.Notify(button, "OnPress", false);
        Assert.Equal((false, "up"), (glow.ActiveSelf, picture.spriteName));

        // A destroyed component no longer reacts, but the other handler is called for the third event as well.
        EngineObject.DestroyNow(response);
        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal((3, false), (otherHandlerCalls, glow.ActiveSelf));
    }

    [Theory]
    // The collider is scaled together with the button. With an unchanged size, it covers a larger area while the button is enlarged.
    [InlineData(1.2f, 100f)]
    // While the button is reduced, the size of the collider is divided by the scale. So the collider covers the same area as before.
    [InlineData(0.5f, 100f / 0.5f)]
    public void Area_that_reacts_to_touches_does_not_shrink_while_the_button_is_pressed(float scale, float colliderWidth)
    {
        // This call adds the listener to the button. UIBtnPressScaleCtrl needs it to notice touches.
        UIEventListener.Get(button);
        var picture = button.Add<AtlasPicture>(picture => picture.SetSize(40, 100));
        picture.AddCollider();
        button.Add<UIBtnPressScaleCtrl>(press => (press.targetTrans, press.targetScale) = (button.Transform, scale));
        GameLoop.Step();

        // The button has become wider after its start, for example because of its anchors or a longer text.
        picture.width = 100;
        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal((scale, colliderWidth), (button.Transform.LocalScale.X, button.Get<BoxCollider>()!.Size.X));

        // Scripts can also scale the button while it is not pressed. The collider then covers the same area as with a scale of 1.
        button.Get<UIBtnPressScaleCtrl>()!.SetBtnScaleCtrlState(isEnable: true, originalVal: 2f);
        MethodCalls.Notify(button, "OnPress", false);
        Assert.Equal((2f, 100f / 2f), (button.Transform.LocalScale.X, button.Get<BoxCollider>()!.Size.X));
    }

    [Fact]
    public void Button_that_is_held_down_clicks_faster_and_faster()
    {
        var clicks = new List<float>();
        var start = Clock.GameTime;
        UIEventListener.Get(button).onClick = _ => clicks.Add(Clock.GameTime - start);
        button.Add<LongPressedButton>(static held => held.InitialThreshold = 0.4f);

        // Hold the button down for a second. After that, there are no more clicks.
        MethodCalls.Notify(button, "OnPress", true);
        for (var i = 0; i < 100; i++) GameLoop.Step(0.01f);
        MethodCalls.Notify(button, "OnPress", false);
        var count = clicks.Count;
        GameLoop.Step(1f);
        Assert.Equal(count, clicks.Count);

        // Each interval is the one before, multiplied by 1 minus itself: 0.4 seconds, then 0.4 × 0.6 = 0.24, and then 0.24 × 0.76 = 0.18.
        // A click comes in the first frame after its interval.
        Assert.Equal([0.41f, 0.66f, 0.85f], clicks.Take(3), (a, b) => MathF.Abs(a - b) < 0.015f);

        // The clicks stop when the button is disabled, even if it is still held down.
        MethodCalls.Notify(button, "OnPress", true);
        button.Add<PushButton>().isEnabled = false;
        GameLoop.Step(1f);
        Assert.Equal(count, clicks.Count);
    }

    /// <summary>
    /// Ratings 1 to 5 are one to five silver stars, and ratings 6 to 10 are one to five golden stars. A partly filled star after them shows
    /// that one or two steps towards the next star are done. The expected text lists the numbers of the pictures.
    /// </summary>
    [Theory]
    [InlineData(3, 1, 4, "02 02 02 03 - -")]            // Silver: 02 is a full star, and 03 stands for one step.
    [InlineData(7, 2, 3, "01 01 06 - - -")]             // Golden: 01 is a full star, and 06 stands for two steps.
    [InlineData(0, 0, 0, "- - - - - -")]
    [InlineData(99, 1, 6, "01 01 01 01 01 05")]         // The highest rating is 10. The golden picture for one step is 05.
    public void Stars_show_the_rating_of_a_unit(int rating, int steps, int count, string shown)
    {
        var stars = button.Add<UIStarObjCtrl>();
        stars.stars = [.. Enumerable.Range(0, 6).Select(i => new GameObject("star").Add<UIImage>())];
        stars.SetStars(rating, steps);

        // The centres of neighbouring stars are 106 units apart, and the visible stars are centred at 0.
        const float distance = 106f;
        stars.RepositionCenter();
        var firstX = -(count - 1) * distance / 2f;
        var pictures = string.Join(' ', stars.stars.Select(static star => star.Enabled ? star.spriteName[^2..] : "-"));
        Assert.Equal((count, shown, firstX), (stars.starNum, pictures, stars.stars[0].Transform.LocalPosition.X));

        // The position of the first star in a row that is aligned left.
        const float leftX = 50f;
        stars.RepositionLeft();
        Assert.Equal([leftX, leftX + distance], stars.stars.Take(2).Select(static star => star.Transform.LocalPosition.X));
    }
}
