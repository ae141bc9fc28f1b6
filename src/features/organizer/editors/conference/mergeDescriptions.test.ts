/*
 * Checks how two people's changes to one description are merged, from the version that both
 * opened. Whole descriptions are built from a body and a few guests, so that a case shows only
 * what differs. The cases cover changes to an existing description, two first descriptions written
 * at once, and the use of the merger for one field of a form.
 */
import { expect, test } from 'vitest';
import { mergeForms } from '#ui/saving/mergeForms.ts';
import { mergeDescriptions } from './mergeDescriptions.ts';

/** The name of a guest, followed by the other lines about this guest. */
type Guest = [name: string, ...about: string[]];

/**
 * The name follows four spaces and a hyphen, and the other lines have six spaces, so that their
 * keys align with `name` in the YAML.
 */
const described = (body: string, ...guests: Guest[]) =>
  [
    '---',
    'vorlane:',
    '  version: 1',
    '  participants:',
    ...guests.flatMap(([name, ...about]) => [
      `    - name: ${name}`,
      ...about.map((line) => `      ${line}`),
    ]),
    '---',
    body,
  ].join('\n');

const [ann, bea, cid, dee] = ['Ann', 'Bea', 'Cid', 'Dee'].map((name): Guest => [
  name,
  'organization: Harbour',
  'role: Speaker',
]) as [Guest, Guest, Guest, Guest];
/**
 * Has the same name as `bea` but another role, so the merger sees one guest with a changed line.
 */
const host: Guest = ['Bea', 'organization: Harbour', 'role: Host'];

test.each([
  [
    'a guest and the text',
    described('Hi', ann, bea, cid),
    described('Hello', ann, bea),
    described('Hello', ann, bea, cid),
  ],
  [
    'different guests',
    described('Hi', dee, ann, bea),
    described('Hi', ann, bea, cid),
    described('Hi', dee, ann, bea, cid),
  ],
  [
    'different details of the same guest',
    described('Hi', ann, host),
    described('Hi', ann, [...bea, 'bio: Sails']),
    described('Hi', ann, [...host, 'bio: Sails']),
  ],
  [
    'the name of a guest',
    described('Hi', ['Anna'], bea),
    described('Hi', ['Anne'], bea),
    undefined,
  ],
  [
    'the position and the role of a guest',
    described('Hi', bea, ann),
    described('Hi', ann, host),
    described('Hi', host, ann),
  ],
  [
    'a guest whom one of them has removed',
    described('Hi', ann),
    described('Hi', ann, host),
    undefined,
  ],
])(
  'merges the changes or returns undefined when two people change %s',
  (_, mine, others, merged) => {
    // Both people start from the text "Hi" with Ann and Bea. In the last case, one has removed Bea
    // while the other has changed her role, so there is no result that keeps both changes.
    expect(mergeDescriptions(described('Hi', ann, bea), mine, others)).toBe(merged);
  },
);

test.each([
  ['Hi there', 'Hi\n'],
  ['Hi', 'Hi there'],
])(
  'if one of two first descriptions continues the other, keeps only the longer one: %j and %j',
  (mine, others) => {
    // In the first case, "Hi there" begins with "Hi" once the line break at the end is ignored, so
    // the longer text is returned.
    expect(mergeDescriptions('', mine, others)).toBe('Hi there');
  },
);

test('keeps every word of two different first descriptions', () => {
  // The YAML comment is in only one version. As both add their first guest, they are compared with
  // the standard front matter, so the comment counts as a change by one person and is kept.
  const others = described('Ho', bea).replace('vorlane:', '# By hand\nvorlane:');
  expect(mergeDescriptions('', described('Hi', ann), others)).toBe(
    described('Hi\n\nHo', ann, bea).replace('vorlane:', '# By hand\nvorlane:'),
  );
});

test("merges only descriptions. For a location, keeps the user's text and returns the other text as replaced", () => {
  const of = (location: string, description: string) => ({ location, description });
  const fieldMergers = { description: { merge: mergeDescriptions } };
  expect(mergeForms(of('', ''), of('Park', 'Hi'), of('Hall', 'Ho'), fieldMergers)).toEqual({
    form: of('Park', 'Hi\n\nHo'),
    replacedText: 'Hall',
  });
});
