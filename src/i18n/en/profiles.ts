/** The five elements as kinds of people. */
export const profiles = {
  '木如春天的新枝，一寸一寸向着光长。你心里有方向，也愿意为它多走几步。':
    'Wood is a new branch in spring, growing inch by inch toward the light. You know where you are heading, and you will walk the extra steps to get there.',
  '有理想、有担当': 'Idealistic and responsible',
  '行动力强、敢开拓': 'Quick to act, ready to explore',
  待人有仁心: 'Kind to others',
  '多去林间走走，清晨早起舒展筋骨。遇事先停三次呼吸，练「缓一步」。':
    'Walk among trees, rise early and stretch. When something comes up, wait three breaths first: practise going a step slower.',
  '火如盛夏的日头，明亮而不藏。你一开口，屋里就暖了几分，旁人愿意靠近。':
    'Fire is the midsummer sun, bright and hiding nothing. When you speak the room grows warmer, and people like to come closer.',
  '热情、有感染力': 'Warm, and others catch it',
  '乐观、表达力强': 'Optimistic and expressive',
  '重情、重礼节': 'Caring and courteous',
  '多晒太阳，和爱笑的人一起吃饭。话到嘴边留三分，练「慢半拍」再回应。':
    'Get some sun, and eat with people who laugh easily. Leave a little unsaid: practise answering half a beat later.',
  '土如夏末的田野，不声不响地托着万物。你答应的事都放在心上，让人安心。':
    'Earth is a field in late summer, quietly holding everything up. What you promise stays on your mind, and people feel safe with you.',
  '踏实、可靠': 'Steady and reliable',
  '包容、有耐心': 'Accepting and patient',
  '重承诺、讲信用': 'True to your word',
  '三餐按时，种一盆花，常把屋子理清。睡前放下一件心事，练「不多想」。':
    'Eat on time, grow a pot of flowers, keep your rooms clear. Put down one worry before sleep: practise letting it rest.',
  '金如秋天的晴空，高远清爽，一眼到底。你心中有尺，该取该舍从不含糊。':
    'Metal is a clear autumn sky, high, fresh and open to the far end. You carry a measure inside, and never blur what to take and what to leave.',
  '自律、有原则': 'Disciplined and principled',
  '判断力强、果断': 'Clear-sighted and decisive',
  '重情义、敢担当': 'Loyal and responsible',
  '桌面留白，作息有序，多听清亮的乐声。对人对己松一分，练「差不多也好」。':
    'Keep some space on your desk and some order in your day, and listen to bright, clear music. Ease up a little on others and on yourself: practise letting good enough be good.',
  '水如冬夜的深潭，表面安静，底下通透。你想得远，看得见别人忽略的细处。':
    'Water is a deep pool on a winter night, still above and clear below. You think far ahead, and see the small things that others miss.',
  '聪慧、善思': 'Bright and thoughtful',
  '灵活、有洞察': 'Flexible and perceptive',
  沉得住气: 'Calm under pressure',
  '常去水边坐坐，早睡，留一段独处。想清楚七分就动手，练「先做再改」。':
    'Sit by the water often, sleep early, keep some time to yourself. Start when you are fairly sure: practise doing first and improving later.',
  '向上生长，有理想、有冲劲': 'Growing upward, with ideals and drive',
  '热情明亮，会表达、有感染力': 'Warm and bright, expressive, and others catch it',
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
  '像草木向上，一天也不肯停，这股劲就是你的。':
    'Like a plant that reaches up and will not stop for a single day: that drive is yours.',
  '热情有了分寸，就成了让人舒服的那种光亮。':
    'Warmth that knows its measure becomes the kind of light that does people good.',
  '说出口的话有分量，是土最深的那一层。': 'Words that carry weight once spoken: that is the deepest layer of earth.',
  '心里那把尺先量自己，所以站得直，睡得稳。':
    'The measure inside you is held against yourself first, and so you stand straight and sleep well.',
  '水绕着石头走，也就把石头看明白了。': 'Water goes around the stone, and so comes to know it.',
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
