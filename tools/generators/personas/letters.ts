/**
 * The meaning of the letters in a persona's code. The drawing shows each letter by one detail: the mouth, the sky, the
 * cheeks, the neck or the hands.
 */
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
