/*
 * Sends requests through one shared client that runs from before the first test until after the
 * last. One test deletes moments while their PDF files are being written, then searches the object
 * folder on disk. The other exports a summary as Markdown, downloads it and looks for a time in
 * it.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('leaves no file behind if the conversation is deleted during the export', async () => {
  const { accessToken } = await client.signIn('maud@example.com');
  const { body } = await client.ask('GET /moments?limit=20', undefined, accessToken);
  const moments = body.moments as { id: string }[];
  const write = (momentId: string) => {
    const format = 'EXPORT_FORMAT_PDF';
    const about = { momentId, contentType: 'EXPORT_CONTENT_TYPE_TRANSCRIPT', format };
    return client.ask('POST /exports', about, accessToken);
  };
  // The first export takes longer, because it has to load code. Let it finish before the conversation is deleted.
  for (const { id } of moments) {
    // Sent but not awaited, so for the moments after the first the deletion below can overtake the
    // export.
    const written = write(id);
    if (id === moments[0]!.id) await written;
    await client.ask(`DELETE /moments/${id}`, undefined, accessToken);
    // Waits until the export has ended, whatever its status, so that nothing is still being
    // written when the folder is read.
    await written;
  }
  const folder = join(client.folder, 'objects');
  const left = readdirSync(folder).filter(
    (file) => !file.endsWith('.part') && readFileSync(join(folder, file)).includes('%PDF'),
  );
  expect(left).toEqual([]);
});

// 12:00 UTC plus 5:30 gives 17:30.
test.each([
  ['CONVERSATION', '17:30 (UTC+05:30)'],
  ['FILE', undefined],
])(
  'writes the user’s local time into the summary of a moment of type %s: %s',
  async (type, time) => {
    const { body } = await client.ask('POST /moments', {
      type: `MOMENT_TYPE_${type}`,
      occurred_at: '2001-02-03T12:00:00Z',
      time_zone: 'Asia/Kolkata',
      sources: [{ type: 'SOURCE_TYPE_TEXT', text: 'The board has met.' }],
    });
    const { id } = body.moment as { id: string };
    await client.ask(`POST /moments/${id}/processing-jobs`, {});
    const about = { contentType: 'EXPORT_CONTENT_TYPE_SUMMARY', format: 'EXPORT_FORMAT_MARKDOWN' };
    const exported = () => client.ask('POST /exports', { momentId: id, ...about });
    // Each poll asks for a new export until one succeeds, since the processing job may still be
    // running.
    await expect.poll(async () => (await exported()).status).toBe(200);
    const { exportId } = (await exported()).body.artifact as { exportId: string };
    const { downloadUrl } = (await client.ask(`GET /exports/${exportId}/download`)).body;
    const text = await (await fetch(downloadUrl as string)).text();
    expect(text).toContain('The board has met');
    // Takes the first time with the rest of its line. Without a match, exec returns null and the
    // result is undefined, as expected for FILE.
    expect(/\d\d:\d\d .*/.exec(text)?.[0]).toBe(time);
  },
);
