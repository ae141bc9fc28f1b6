/**
 * Turns a table of colour pairs into numbered design tokens. The position of a row determines its
 * number, counted from 1: the first row gives `--vl-cat-1` and `--vl-cat-start-1`. So add new rows
 * at the end, because a row inserted earlier would shift the colours of all later numbers.
 */
const colours: [category: string, start: string][] = [
  ['63 120 255', '92 140 255'],
  ['239 132 45', '241 150 76'],
  ['50 168 44', '54 167 104'],
  ['225 71 102', '233 58 186'],
  ['50 163 148', '56 153 229'],
  ['44 88 232', '127 84 227'],
  ['125 159 50', '171 145 50'],
  ['232 81 44', '227 84 132'],
  ['50 165 113', '50 161 161'],
  ['117 89 242', '138 114 244'],
  ['232 56 44', '187 139 64'],
  ['60 157 203', '58 87 233'],
  ['240 86 138', '242 111 156'],
  ['16 163 245', '52 177 246'],
  ['44 125 232', '54 162 167'],
  ['44 164 134', '54 167 87'],
  ['0 168 168', '38 181 181'],
  ['44 47 232', '78 151 215'],
  ['193 135 55', '145 153 50'],
  ['100 117 255', '123 138 255'],
];

type PeopleToken = `--vl-cat-${number}` | `--vl-cat-start-${number}`;

/** The 20 colours for people, each with the start colour of the avatar's gradient. */
export const people: Record<PeopleToken, string> = Object.fromEntries(
  colours.flatMap(([category, start], index) => [
    [`--vl-cat-${index + 1}`, category],
    [`--vl-cat-start-${index + 1}`, start],
  ]),
);
