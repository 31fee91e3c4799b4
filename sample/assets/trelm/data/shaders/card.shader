{
    "name": "Stage/Card",
    "include": ["./clip.glsl", "./picture.glsl", "./card.glsl"],
    "queue": 3000,
    "blend": "alpha",
    "depthTest": "_ZTest",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_LerpSwitch": 0, "_ZTest": 4 }
}
