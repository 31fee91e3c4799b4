-- The news that the lobby shows, as rich texts. Each update of the game brings new ones.
return {
    Title = { ENG = 'New orders', CHS = '新的命令', FR = 'Nouveaux ordres', GE = 'Neue Befehle' },
    Text = {
        ENG = 'The <style|color=F2CF7AFF>bridges over the river</style> are ours. Collect <image|name=common.IconSupplies|size=34+34> supplies, greet your allies and stand by for the advance.',
        CHS = '<style|color=F2CF7AFF>河上的桥梁</style>已被我军控制。领取<image|name=common.IconSupplies|size=34+34> 物资，联络盟友，准备前进。',
        FR = 'Les <style|color=F2CF7AFF>ponts sur le fleuve</style> sont à nous. Récupérez des <image|name=common.IconSupplies|size=34+34> provisions, saluez vos alliés et préparez-vous à avancer.',
        GE = 'Die <style|color=F2CF7AFF>Brücken über den Fluss</style> gehören uns. Holt <image|name=common.IconSupplies|size=34+34> Vorräte, grüßt eure Verbündeten und haltet euch bereit.',
    },
}
