/** The five elements as kinds of people. */
export const profiles = {
  '木像春天的新枝，朝着窗口长。你心里总有件想做的事，天没亮就醒了。':
    'Wood is a new branch in spring, leaning towards the window. There is always something you mean to do, and it has you awake before it is light.',
  '有理想、有担当': 'Idealistic and responsible',
  '行动力强、敢开拓': 'Quick to act, ready to explore',
  待人有仁心: 'Kind to others',
  '去树底下走一圈，不数步数。商量事情，先说「我想」，再问「你呢」。':
    'Take a walk under some trees, without counting steps. When there is something to settle, say “I’d like”, then ask “and you?”',
  '火像盛夏正午的日头，谁家院子都照到。你一进门，角落里那位也开口了。':
    'Fire is the midsummer sun, which finds its way into every yard. You walk in, and even the one in the corner starts to talk.',
  '热情、有感染力': 'Warm, and it spreads',
  '乐观、表达力强': 'Optimistic and expressive',
  '重情、重礼节': 'Caring and courteous',
  '晒着太阳吃顿饭，叫上一个爱笑的人。高兴的事，一人讲一件，「轮着来」。':
    'Have a meal in the sun with somebody who laughs easily. One good story each, taking turns.',
  '土像夏末的田，种什么都接着。你答应的事都写在挂历上，自己的排在最后。':
    'Earth is a field in late summer, which takes whatever is sown. All you have promised is on your calendar, with your own things at the bottom.',
  '踏实、可靠': 'Steady and reliable',
  '包容、有耐心': 'Accepting and patient',
  '重承诺、讲信用': 'True to your word',
  '三餐坐下来吃，窗台上养盆花。睡前记下没做完的事，跟它说「明天见」。':
    'Sit down to your meals, and keep a plant on the sill. Before bed write down what isn’t finished, and tell it “see you tomorrow”.',
  '金像秋天的晴空，一眼望得到底。菜单上的错字你一眼就看见，忍了忍，还是说了。':
    'Metal is a clear autumn sky: you can see right to the end. You spot the spelling mistake on the menu, keep it to yourself for a minute, and then say it.',
  '自律、有原则': 'Disciplined and principled',
  '判断力强、果断': 'Clear-sighted and decisive',
  '重情义、敢担当': 'Loyal and responsible',
  '桌上只留今天要用的，听一首清亮的曲子。一件事改到第二遍，就说「够好了」。':
    'Leave only today’s things on the table, and play something bright and clear. When you have gone over a job twice, say “good enough”.',
  '水像冬夜的深潭，冰底下还在流。你听完了每个人的话，散了会才想好怎么说。':
    'Water is a deep pool on a winter night, still moving under the ice. You have listened to everybody, and know what to say when the meeting is over.',
  '聪慧、善思': 'Bright and thoughtful',
  '灵活、有洞察': 'Flexible and perceptive',
  沉得住气: 'Calm under pressure',
  '去水边坐一会儿，早半个钟头关灯。想不定的事，先「睡一觉」再定。':
    'Sit by the water for a while, and turn the light off half an hour early. What you can’t decide tonight, sleep on.',
  '向上生长，有理想、有冲劲': 'Growing upward, with ideals and drive',
  '热情明亮，会表达、有感染力': 'Warm and bright, with something to say',
  '厚实包容，踏实、可依靠': 'Broad and accepting, steady and dependable',
  '清明决断，自律、有原则': 'Clear and decisive, disciplined and principled',
  '安静通透，善思、有洞察': 'Quiet and clear, thoughtful and perceptive',
  '《周易·乾》': 'The Book of Changes, Qian',
  '《论语》': 'The Analects',
  '《孟子》': 'Mencius',
  '天行健，君子以自强不息。': 'Heaven moves on with vigour; so the noble one never ceases to grow stronger.',
  '礼之用，和为贵。': 'In the practice of courtesy, harmony is what counts.',
  '人而无信，不知其可也。': 'If people do not keep their word, I don’t know how they can get on.',
  '仰不愧于天，俯不怍于人。': 'Looking up, no shame before heaven; looking down, none before others.',
  '知者乐水，仁者乐山。': 'The wise delight in water, the kind delight in mountains.',
  '天不歇工，树也不歇：一年长一圈，不多不少。':
    'Heaven takes no day off, nor does a tree: one ring a year, no more and no less.',
  '礼是先给别人倒茶；火有了礼，就不烫人。': 'Courtesy pours the other cup first. With it, fire warms and doesn’t burn.',
  '种豆得豆，土从不骗人。说好周三，就是周三。':
    'Sow beans and you get beans: earth doesn’t cheat. Wednesday means Wednesday.',
  '抬头低头都不脸红：金的尺子，先量的是自己。': 'Nothing to blush for, up or down: metal measures itself first.',
  '聪明人爱看水：它哪条路都试，堵了就换一条。':
    'No wonder: water tries every way, and when one is blocked it takes another.',
  '性子急、容易上火': 'Impatient, quick to flare up',
  '太要强，有时输不起': 'Bent on winning, at times a poor loser',
  容易冲动: 'Impulsive',
  '三分钟热度，难以持久': 'Keen at first, soon bored',
  有时固执: 'Stubborn at times',
  '想得太多，放不下': 'Thinks too much and cannot let go',
  对己对人偏严苛: 'Hard on yourself and on others',
  不够变通: 'Not flexible enough',
  容易多虑: 'Prone to worry',
  '犹豫，常常内耗': 'Hesitant, at odds with yourself',
}
