/** Each letter of the code has one sign: mouth, sky, cheeks, neck and hands. */
export interface Letters {
  isOutward: boolean;
  seesLinks: boolean;
  feels: boolean;
  plans: boolean;
  acts: boolean;
}

export function lettersOf(code: string): Letters {
  const [energy, perception, judgement, planning, pace] = code;
  return {
    isOutward: energy === 'E',
    seesLinks: perception === 'N',
    feels: judgement === 'F',
    plans: planning === 'J',
    acts: pace === 'A',
  };
}
