import { expect, test } from 'vitest';
import { onlyDigits, phoneDigits } from './identifier.ts';

test.each(['138 0013 8000', '+86 138-0013-8000', '＋８６１３８００１３８０００'])(
  'finds the phone number in "%s"',
  (pasted) => expect(onlyDigits(pasted, phoneDigits)).toBe('13800138000'),
);
