import { service } from '#base/testing/service.ts';
import { Document, ExternalHyperlink, Packer, Paragraph, TextRun } from 'docx';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { MemoryRouter } from 'react-router';
import { draw } from '#base/testing/draw.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { FileReview } from './FileReview.tsx';
import { WordDocument } from './WordDocument.tsx';

test('a text goes on where it stopped, also after a failure', async () => {
  storeTokens(await service.signIn());
  const read = 'POST /projects/sample-tool-library/snapshot:read';
  const window = (content: string, nextOffset: number) => ({ body: { content, nextOffset } });
  await service.script(read, window('One, ', 5));
  await service.script(read, { status: 503 });
  await service.script(read, window('two.', -1));
  const item = { projectId: 'sample-tool-library', path: 'a.txt', source: 'cloud' as const };
  draw(
    <MemoryRouter>
      <FileReview item={item} />
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: 'Show more' }).click();
  await expect.element(page.getByText('One,')).toBeVisible();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByText('One, two.')).toBeVisible();
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
  const sent = (await service.requests()).filter(({ call }) => call === read);
  expect(sent.at(-1)!.body).toMatchObject({ offset: '5' });
});

test('a document of another member changes neither the page nor runs anything in it', async () => {
  const link = (text: string, address: string) =>
    new ExternalHyperlink({ link: address, children: [new TextRun(text)] });
  const text = new TextRun({ text: 'Rules', font: 'x; } * { visibility: hidden' });
  const children = [text, link('safe', 'https://example.com/'), link('bad', 'javascript:alert(1)')];
  const file = new Document({ sections: [{ children: [new Paragraph({ children })] }] });
  const fail = vi.fn<() => void>();
  const place = draw(
    <>
      <p>Ours</p>
      <WordDocument file={await Packer.toBlob(file)} onFailure={fail} />
    </>,
  );
  await expect.element(page.getByRole('link')).toHaveTextContent('safe');
  expect(page.getByRole('link').element()).toMatchObject({ target: '_blank' });
  expect(place.querySelector('div')!.shadowRoot!.textContent).toContain('bad');
  await expect.element(page.getByText('Ours')).toBeVisible();
  expect(fail).not.toHaveBeenCalled();
});
