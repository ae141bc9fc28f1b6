import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('nothing stays of a file that is written while its conversation is deleted', async () => {
  const { accessToken } = await client.signIn('maud@example.com');
  const { body } = await client.ask('GET /moments?limit=20', undefined, accessToken);
  const moments = body.moments as { id: string }[];
  const write = (momentId: string) => {
    const format = 'EXPORT_FORMAT_PDF';
    const about = { momentId, contentType: 'EXPORT_CONTENT_TYPE_TRANSCRIPT', format };
    return client.ask('POST /exports', about, accessToken);
  };
  // The first one takes long, as what writes has to be loaded.
  for (const { id } of moments) {
    const written = write(id);
    if (id === moments[0]!.id) await written;
    await client.ask(`DELETE /moments/${id}`, undefined, accessToken);
    await written;
  }
  const folder = join(client.folder, 'objects');
  const left = readdirSync(folder).filter(
    (file) => !file.endsWith('.part') && readFileSync(join(folder, file)).includes('%PDF'),
  );
  expect(left).toEqual([]);
});
