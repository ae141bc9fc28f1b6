/*
 * Gives the parser a construct that takes an asterisk as plain data between two digits, and
 * otherwise leaves it to other constructs.
 */
import type { Data, Processor } from 'unified';

type Extension = NonNullable<Data['micromarkExtensions']>[number];

const asterisk = 42;

const isDigit = (code: number | null): boolean => code !== null && code >= 48 && code <= 57;

const timesSign: Extension = {
  text: {
    [asterisk]: {
      tokenize(effects, ok, nok) {
        if (!isDigit(this.previous)) return nok;
        return (sign) => {
          effects.enter('data');
          effects.consume(sign);
          effects.exit('data');
          // The next digit is checked but not consumed, so in "30*40*50" the 40 still precedes the
          // second asterisk.
          return (next) => (isDigit(next) ? ok(next) : nok(next));
        };
      },
    },
  },
};

/** Leaves "30*40*50 cm" and "3*4 = 12, 5*6 = 30" as they are written: an asterisk between figures marks no words. */
export function timesSignPlugin(this: Processor): void {
  const data = this.data();
  data.micromarkExtensions = [...(data.micromarkExtensions ?? []), timesSign];
}
