// the cloth's greys in two colours: the first where the mask is white
#fragment
uniform sampler2D _MainTex, _MaskTex;
uniform vec4 _Color1, _Color2;

void main()
{
    vec4 mask = texture(_MaskTex, uv);
    result = texture(_MainTex, uv) * tint;
    result.rgb *= mix(_Color2.rgb, _Color1.rgb, mask.r * mask.a);
    result.a *= inside();
}
