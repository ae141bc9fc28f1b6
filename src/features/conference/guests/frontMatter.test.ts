/*
 * Checks how guests, poster address and body text are read from and written to the YAML at the top
 * of a conference's description. The tests pass plain strings through the functions and compare
 * the text that comes back, because an edit must leave the rest of what organizers wrote in place.
 * They also set the strict parser for editing against the tolerant reader for display: the first
 * refuses a whole description, the second drops single entries.
 */
import { expect, test } from 'vitest';
import { parseConferenceFrontMatter } from './frontMatter.ts';
import { applyConferenceGuestEdit, type ConferenceGuestEdit } from './guestEdit.ts';
import { readConferenceParticipants } from './participants.ts';
import { readConferencePosterUrl, writeConferencePosterUrl } from './posterUrl.ts';
import { replaceConferenceBody } from './replaceBody.ts';

/**
 * Holds what a careless rewrite would lose: comments, keys unknown to the parser such as template
 * and seat, and a number with a leading zero. Ada has index 0 and no links, Grace has index 1 and
 * one link; the edits below rely on this.
 */
const described = `---
# Kept by hand
template: spring   # for the printers
postcode: 01067
vorlane:
  version: 1
  participants:
    - name: Ada
      seat: 12A # by the window
    - name: Grace
      links:
        - label: Site
          url: https://grace.example
---

Welcome.
`;

/**
 * The first two cases fail in splitFrontMatter, before any YAML is parsed: one has no closing
 * line, the other has a second hyphen line directly after the first. The rest form a block but
 * fail on YAML errors, anchors, aliases, the version or the type of a value.
 */
const refused = {
  'an unclosed block': '---\nvorlane:\n  version: 1\n',
  'two hyphen lines in a row': '---\n---\ntext\n\n---\n',
  'another version': '---\nvorlane:\n  version: 2\n---\n',
  'an anchor': '---\nvorlane: &v\n  version: 1\n---\n',
  'an alias': '---\nme: &me Ada\nvorlane:\n  version: 1\n  participants_label: *me\n---\n',
  'broken YAML': '---\nvorlane: [\n---\n',
  'a number as a name': '---\nvorlane:\n  version: 1\n  participants: [{ name: 7 }]\n---\n',
  'a guest that is a text': '---\nvorlane:\n  version: 1\n  participants: [Ada]\n---\n',
};

test.each(Object.entries(refused))('leaves a description with %s unchanged', (_, description) => {
  const read = parseConferenceFrontMatter(description);
  // The whole text counts as body and the prefix is empty, so joining both still gives the
  // original description.
  expect(read).toMatchObject({ editable: false, guests: [], body: description, prefix: '' });
  expect(applyConferenceGuestEdit(description, { type: 'add' })).toBe(description);
  expect(replaceConferenceBody(description, 'new')).toBe(description);
  expect(readConferencePosterUrl(description)).toBe('');
  // Unlike the two edits above, which return the text unchanged, writing a poster address throws.
  // The address is valid here, so the error comes from the description.
  expect(() => writeConferencePosterUrl(description, '/poster.png')).toThrow(
    'Invalid conference poster metadata',
  );
});

test('adds front matter together with the first guest', () => {
  // The hyphens in the middle stay part of the body, because front matter is recognised only at
  // the very start of a description.
  const added = applyConferenceGuestEdit('Welcome.\n\n---\n\nBye.', { type: 'add' });
  expect(added).toBe(
    '---\nvorlane:\n  version: 1\n  participants:\n    - name: ""\n---\nWelcome.\n\n---\n\nBye.',
  );
  // The block ends at the first unindented line of three hyphens. The name contains such a line,
  // so it has to be written in a form that doesn't close the block early.
  const named = applyConferenceGuestEdit(added, {
    type: 'field',
    index: 0,
    field: 'name',
    value: 'Ada: 1\n---\n# 2',
  });
  expect(parseConferenceFrontMatter(named).guests[0]!.name).toBe('Ada: 1\n---\n# 2');
});

// Each row holds an edit and two texts that must appear in the result. An empty topic is written
// as it is, since readConferenceParticipants leaves it out later. Adding a link to Ada also covers
// creating a list that didn't exist.
test.each<[ConferenceGuestEdit, string, string]>([
  [{ type: 'label', value: 'Honoured' }, 'Grace', 'Honoured'],
  [{ type: 'move', index: 1, offset: -1 }, 'Grace', 'name: Grace'],
  [{ type: 'remove', index: 1 }, 'Ada', '12A # by the window'],
  [{ type: 'field', index: 1, field: 'bio', value: 'Wrote a compiler' }, 'Grace', 'a compiler'],
  [{ type: 'topics', index: 0, value: ['Looms', ''] }, 'Grace', '- Looms\n        - ""'],
  [{ type: 'addLink', index: 0 }, 'Grace', 'label: ""'],
  [{ type: 'removeLink', index: 1, linkIndex: 0 }, 'Grace', 'links: []'],
  [
    { type: 'link', index: 1, linkIndex: 0, field: 'url', value: 'https://new.example' },
    'Grace',
    'url: https://new.example',
  ],
])('applies the edit %j and keeps the rest of the front matter', (edit, ...parts) => {
  const changed = applyConferenceGuestEdit(described, edit);
  // Comments survive, but the spacing before them doesn't: three spaces after spring become one.
  // The postcode would turn into 1067 without the custom number tags.
  const kept = [
    '# Kept by hand',
    'template: spring # for the printers',
    'postcode: 01067',
    '12A # by the window',
  ];
  for (const part of [...kept, ...parts, '---\n\nWelcome.\n']) expect(changed).toContain(part);

  // The same edit on a text with Windows line breaks must give the same result with Windows line
  // breaks throughout, without a mix of both kinds.
  const onWindows = applyConferenceGuestEdit(described.replaceAll('\n', '\r\n'), edit);
  expect(onWindows).toBe(changed.replaceAll('\n', '\r\n'));
});

test.each<ConferenceGuestEdit>([
  { type: 'move', index: 0, offset: -1 },
  { type: 'move', index: 1, offset: 1 },
  { type: 'remove', index: 2 },
  { type: 'link', index: 0, linkIndex: 0, field: 'url', value: 'x' },
])('returns the same text for the impossible edit %j', (edit) => {
  // Exact equality shows that nothing was written again, since even a harmless rewrite would
  // change the spacing before the first comments.
  expect(applyConferenceGuestEdit(described, edit)).toBe(described);
});

test('keeps a comment beside an empty list when the first guest is added', () => {
  // A key without a value is parsed as null, and the comment belongs to that null. Replacing it
  // with a list would drop the comment if listAt didn't move it.
  const empty = '---\nvorlane:\n  version: 1\n  participants: # still secret\n---\n';
  const added = applyConferenceGuestEdit(empty, { type: 'add' });
  expect(added).toContain('# still secret');
  expect(parseConferenceFrontMatter(added).guests).toHaveLength(1);
});

test('lets organizers edit guests beyond the limit, but neither add nor show them', () => {
  const guests = Array.from({ length: 120 }, (_, index) => `    - name: Guest ${index}\n`);
  // The version is a quoted text here, which is accepted like the number 1.
  const crowded = `---\nvorlane:\n  version: "1"\n  participants:\n${guests.join('')}---\n`;
  expect(parseConferenceFrontMatter(crowded).guests).toHaveLength(120);
  // With 120 guests, adding is refused because the limit is 100, while the parser still returns
  // all 120 so that they can be edited or removed.
  expect(applyConferenceGuestEdit(crowded, { type: 'add' })).toBe(crowded);
  expect(readConferenceParticipants(crowded).participants).toHaveLength(100);
});

test('replaces the text below the front matter without changing the front matter', () => {
  // The split leaves the line break after the closing hyphens in the block. The blank line before
  // the old text belongs to the body and is replaced with it.
  const [block] = described.split('\nWelcome');
  expect(replaceConferenceBody(described, 'Bye.')).toBe(`${block}Bye.`);
  // Without a final line break, the new text would land on the line of the closing hyphens. A
  // break is therefore inserted, but not for an empty body.
  const closed = block!.trimEnd();
  expect(replaceConferenceBody(closed, 'Bye.')).toBe(`${closed}\nBye.`);
  expect(replaceConferenceBody(closed, '')).toBe(closed);
});

test('can still edit a text that begins with a horizontal line', () => {
  // This text opens front matter without closing it, so on its own it would become uneditable.
  // Real front matter is put above it.
  const ruled = replaceConferenceBody('', '---\nWelcome.');
  expect(parseConferenceFrontMatter(ruled)).toMatchObject({
    editable: true,
    body: '---\nWelcome.',
  });
  // A body that brings its own complete front matter is taken as it is.
  expect(replaceConferenceBody('', described)).toBe(described);
});

test('accepts only a web address or a path on this site as the picture of the poster', () => {
  const withPoster = writeConferencePosterUrl(described, '/media/poster.png');
  expect(readConferencePosterUrl(withPoster)).toBe('/media/poster.png');
  expect(writeConferencePosterUrl(withPoster, '')).not.toContain('share_poster_url');
  // Removing a poster from a text without front matter must not create front matter.
  expect(writeConferencePosterUrl('Welcome.', '')).toBe('Welcome.');
  for (const address of ['//evil.example/x.png', 'javascript:alert(1)', 'poster.png'])
    expect(() => writeConferencePosterUrl(described, address)).toThrow();
});

// The strict parser would refuse this description as a whole, for example because of the numeric
// role. The reader for display instead skips the bad values and keeps Ada and Alan.
test('shows only valid guests and links', () => {
  const description = `---
vorlane:
  version: 1
  participants_label: " Honoured "
  participants:
    - { name: " Ada ", role: 5, avatar_url: //cdn.example/ada.png, topics: [a, 3, " ", b] }
    - { name: " " }
    - Grace
    - name: Alan
      avatar_url: javascript:alert(1)
      links: [{ label: Site, url: https://alan.example }, { label: "", url: /x }, { label: X, url: x }]
---
 Welcome. `;
  // toEqual ignores properties that are undefined, so the missing role of Ada and the rejected
  // picture of Alan need no entry here.
  expect(readConferenceParticipants(description)).toEqual({
    body: 'Welcome.',
    participantsLabel: 'Honoured',
    structured: true,
    participants: [
      { name: 'Ada', avatar_url: '//cdn.example/ada.png', topics: ['a', 'b'], links: [] },
      { name: 'Alan', topics: [], links: [{ label: 'Site', url: 'https://alan.example' }] },
    ],
  });
  // With an unknown version, the front matter stays visible as part of the body.
  const unknown = description.replace('version: 1', 'version: 2');
  expect(readConferenceParticipants(unknown)).toEqual({
    body: unknown.trim(),
    participants: [],
    structured: false,
  });
});
