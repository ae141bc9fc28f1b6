/** The adjective in a persona's name: how a person gets energy and makes decisions. */
export interface PersonaAdjective {
  code: string;
  name: string;
  tone: 'it' | 'if' | 'et' | 'ef';
  /** The second half of a description. The first half is the `sentence` of the noun. */
  sentence: string;
}

/** The noun in a persona's name: how a person takes in information and acts on it. */
export interface PersonaNoun {
  code: string;
  name: string;
  sentence: string;
}

export interface PersonaType {
  code: string;
  adjective: PersonaAdjective;
  noun: PersonaNoun;
}

export const personaAdjectives: readonly PersonaAdjective[] = [
  {
    code: 'IT',
    name: '深不可测的',
    tone: 'it',
    sentence: '也在独处时攒足力气，凭事实与逻辑拿定主意',
  },
  {
    code: 'IF',
    name: '温柔细腻的',
    tone: 'if',
    sentence: '也在安静里恢复元气，凭感受与在意的事作出选择',
  },
  {
    code: 'ET',
    name: '光芒四射的',
    tone: 'et',
    sentence: '也在人群里越聊越有劲，凭事实与逻辑拿定主意',
  },
  {
    code: 'EF',
    name: '温暖可靠的',
    tone: 'ef',
    sentence: '也在陪伴里获得能量，凭感受与在意的事作出选择',
  },
];

export const personaNouns: readonly PersonaNoun[] = [
  {
    code: 'NJM',
    name: '知识架构师',
    sentence: '你会把零散的记录慢慢搭成一座有条理的知识屋',
  },
  {
    code: 'NJA',
    name: '蓝图筑造者',
    sentence: '你会从记录里看见远处的样子，并马上排好通往那里的步骤',
  },
  {
    code: 'NPM',
    name: '灵魂漫游者',
    sentence: '你会顺着记录里的一个念头走很远，把沿途的意义都想清楚',
  },
  {
    code: 'NPA',
    name: '追梦航行者',
    sentence: '你会从记录里捡起一个可能，先出发，再边走边调整方向',
  },
  {
    code: 'SJM',
    name: '秩序守望者',
    sentence: '你会把记录整理得清清楚楚，想周全了再让事情各就各位',
  },
  {
    code: 'SJA',
    name: '效率工程师',
    sentence: '你会把记录变成一张清单，然后一件一件稳稳做完',
  },
  {
    code: 'SPM',
    name: '现实解构者',
    sentence: '你会把记录里的细节一层层拆开，看明白了才下结论',
  },
  {
    code: 'SPA',
    name: '问题终结者',
    sentence: '你会从记录里找到卡住的地方，当场动手把它解决',
  },
];

const typeOf = (adjective: PersonaAdjective, noun: PersonaNoun): PersonaType => {
  const [energy, judgement] = adjective.code;
  const [perceiving, ...order] = noun.code;
  return { code: [energy, perceiving, judgement, ...order].join(''), adjective, noun };
};

export const personaTypes: readonly PersonaType[] = personaAdjectives.flatMap((adjective) =>
  personaNouns.map((noun) => typeOf(adjective, noun)),
);

export const personaName = ({ adjective, noun }: PersonaType): string => adjective.name + noun.name;

/** Animals by the code of the adjective. `J` is for people who plan, `P` for people who are spontaneous. */
export const personaAnimals: Record<string, { J: string; P: string }> = {
  IT: { J: '豹子', P: '小猫' },
  IF: { J: '狐狸', P: '小鹿' },
  ET: { J: '狮子', P: '小马' },
  EF: { J: '白熊', P: '萨摩耶' },
};

export const animalName = ({ adjective, noun }: PersonaType): string =>
  personaAnimals[adjective.code]![noun.code[1] as 'J' | 'P'];

/** Returns the type that is `steps` places after the given type. The first type follows the last one. */
export function personaTypeBeside(type: PersonaType, steps: number): PersonaType {
  const count = personaTypes.length;
  const place = Math.max(0, personaTypes.indexOf(type));
  return personaTypes[(place + steps + count) % count]!;
}
