import { expect, test } from 'vitest';
import { linkAddress } from './linkAddress.ts';

test.each([
  [' example.org/a b ', 'https://example.org/a b'],
  ['http://example.org', 'http://example.org'],
  ['mailto:sam@example.org', 'mailto:sam@example.org'],
  ['tel:+3312345', 'tel:+3312345'],
  ['ftp://example.org', undefined],
  ['javascript:alert(1)', undefined],
  ['https://', undefined],
  ['  ', undefined],
])('converts the address %s to %s', (typed, address) => expect(linkAddress(typed)).toBe(address));
