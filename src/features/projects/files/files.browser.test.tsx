/*
 * Tests the views of project files in a browser. The tests of `FileReview` first queue the answers
 * of a scripted service in the order in which the reads will ask for them, then click or come back
 * like a user, and check what is visible. This covers paging, retries and changed versions. The
 * last two tests render `WordDocument` and `ProjectFilePreview` without scripted answers and
 * inspect the document inside the frame.
 */
import { service } from '#base/testing/service.ts';
import { Document as WordFile, ExternalHyperlink, Packer, Paragraph, TextRun } from 'docx';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { MemoryRouter } from 'react-router';
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { FileReview } from './FileReview.tsx';
import { ProjectFilePreview } from './ProjectFilePreview.tsx';
import { WordDocument } from './WordDocument.tsx';

/**
 * Returns the document inside the frame with this title. It throws while the frame isn't there
 * yet, so the first use in a test belongs in `expect.poll`, which tries again. `contentDocument`
 * is null for a frame of another origin, so the tests also depend on the frame being readable from
 * this page.
 */
const framed = (title: string): Document =>
  document.querySelector<HTMLIFrameElement>(`iframe[title="${title}"]`)!.contentDocument!;

// 'One, ' has 5 characters, so the next part begins at offset 5. The 503 must lose neither the
// text shown so far nor this position.
test('loads the next part of a text, also after a failed request', async () => {
  storeTokens(await service.signIn());
  const read = 'POST /projects/sample-tool-library/snapshot:read';
  const window = (content: string, nextOffset: number) => ({ body: { content, nextOffset } });
  await service.script(read, window('One, ', 5));
  await service.script(read, { status: 503 });
  await service.script(read, window('two.', -1));
  const item = { projectId: 'sample-tool-library', path: 'a.txt', source: 'cloud' as const };
  renderElement(
    <MemoryRouter>
      <FileReview item={item} />
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: 'Show more' }).click();
  await expect.element(page.getByText('One,')).toBeVisible();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByText('One, two.')).toBeVisible();
  // An offset of -1 marks the end of the text, so neither 'Show more' nor 'Retry' may remain.
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
  const sent = (await service.requests()).filter(({ call }) => call === read);
  // The last request is the retry. It must continue at 5 instead of starting again at 0. The body
  // carries the offset as a string.
  expect(sent.at(-1)!.body).toMatchObject({ offset: '5' });
});

// The old text has 9 characters. After the return, the first new part has another version and only
// 5 characters, so `readUntil` also loads the second part: 'Uno, ' + 'dos.'. The user sees as much
// as before without another click.
test('reloads all parts of a text that the user has read to its end', async () => {
  storeTokens(await service.signIn());
  await service.reset();
  const read = 'POST /projects/sample-tool-library/snapshot:read';
  const item = { projectId: 'sample-tool-library', path: 'long.txt', source: 'cloud' as const };
  async function write(versionId: string, ...parts: [string, string]): Promise<void> {
    // The index of the part decides its offset: part 0 points to 5, and part 1 ends the text with
    // -1.
    for (const [part, content] of parts.entries())
      await service.script(read, {
        body: { file: { versionId }, content, nextOffset: part === 0 ? 5 : -1 },
      });
  }
  await write('1', 'One, ', 'two.');
  renderElement(
    <MemoryRouter>
      <FileReview item={item} />
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: 'Show more' }).click();
  await expect.element(page.getByText('One, two.')).toBeVisible();
  // Both new parts must be queued before `comeBackLater`, because coming back triggers the reload
  // that asks for them.
  await write('2', 'Uno, ', 'dos.');
  comeBackLater();
  await expect.element(page.getByText('Uno, dos.')).toBeVisible();
});

// The first part is version '1' and ends at 18. The request for offset 18 returns version '2', so
// ' and at ten' is dropped and the third answer is read from offset 0. Joining the parts would
// have shown 'High water at nine and at ten', a text that neither version contains.
test('loads a text from its beginning if it was changed between two parts', async () => {
  storeTokens(await service.signIn());
  await service.reset();
  const read = 'POST /projects/sample-tool-library/snapshot:read';
  const window = (versionId: string, content: string, nextOffset: number) => ({
    body: { file: { versionId }, content, nextOffset },
  });
  await service.script(read, window('1', 'High water at nine', 18));
  await service.script(read, window('2', ' and at ten', -1));
  await service.script(read, window('2', 'Low water at ten', -1));
  const item = { projectId: 'sample-tool-library', path: 'tides.txt', source: 'cloud' as const };
  renderElement(
    <MemoryRouter>
      <FileReview item={item} />
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: 'Show more' }).click();
  await expect.element(page.getByText('Low water at ten')).toBeVisible();
});

// The image is opened as version '0'. After the return, the list names version '1' for the same
// path, so `readProjectFile` asks for a new download URL. With an unchanged id it would keep the
// old content and its URL.
test('shows the new version of an image that was replaced while it is open', async () => {
  storeTokens(await service.signIn());
  await service.reset();
  const files = '/projects/sample-tool-library/snapshot';
  const versions = ['data:image/gif,1', 'data:image/gif,2'];
  // The index serves as the version id, so `versions[0]` answers for version 0 and `versions[1]`
  // for version 1.
  for (const [version, downloadUrl] of versions.entries())
    await service.script(`GET ${files}/versions/${version}:download`, { body: { downloadUrl } });
  const listed = { body: { state: {}, files: [{ path: 'plan.gif', versionId: '1' }] } };
  await service.script(`GET ${files}/files`, listed);
  const item = { projectId: 'sample-tool-library', path: 'plan.gif', source: 'cloud' as const };
  renderElement(
    <MemoryRouter>
      <FileReview item={{ ...item, versionId: '0' }} />
    </MemoryRouter>,
  );
  const picture = page.getByRole('img', { name: 'plan.gif' });
  await expect.element(picture).toHaveAttribute('src', versions[0]);
  comeBackLater();
  await expect.element(picture).toHaveAttribute('src', versions[1]);
});

test('runs no scripts of a Word document, and keeps its styles away from the page', async () => {
  const link = (text: string, address: string) =>
    new ExternalHyperlink({ link: address, children: [new TextRun(text)] });
  // This font name closes its CSS rule and opens one that hides all elements. If the document's
  // styles reached the page, 'Ours' would become invisible.
  const text = new TextRun({ text: 'Rules', font: 'x; } * { visibility: hidden' });
  const children = [text, link('safe', 'https://example.com/'), link('bad', 'javascript:alert(1)')];
  const file = new WordFile({ sections: [{ children: [new Paragraph({ children })] }] });
  const fail = vi.fn<() => void>();
  renderElement(
    <>
      <p>Ours</p>
      <WordDocument title="rules" file={await Packer.toBlob(file)} onFailure={fail} />
    </>,
  );
  await expect.poll(() => framed('rules').body.textContent).toContain('bad');
  // Waiting for 'bad' above shows that the text of the second link was rendered. Only the `https:`
  // link may still have an `href`, and it must open in a new tab.
  const links = [...framed('rules').querySelectorAll('a[href]')];
  expect(links).toMatchObject([{ textContent: 'safe', target: '_blank' }]);
  await expect.element(page.getByText('Ours')).toBeVisible();
  expect(fail).not.toHaveBeenCalled();
});

// The same picture is requested in two ways, by a style and by an `img`, because both could send a
// request. The second `img` holds its data in the URL and has to work.
test('sends no requests to other servers when it shows an HTML file', async () => {
  const picture = `${location.origin}/favicon.svg`;
  const look = `<style>p { background: url(${picture}) }</style>`;
  const text = `${look}<img src="${picture}"><img src="data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='9'/>"><p>Hi`;
  renderElement(
    <ProjectFilePreview path="a.html" content={{ text, nextOffset: -1, extracted: false }} />,
  );
  await expect.poll(() => framed('a.html').body.textContent).toContain('Hi');
  const pictures = () => [...framed('a.html').images].map(({ naturalWidth }) => naturalWidth);
  // A natural width of 0 means that the picture wasn't loaded. The embedded one reports the 9 from
  // its `width`.
  await expect.poll(pictures).toEqual([0, 9]);
  const asked = framed('a.html').defaultView!.performance.getEntriesByName(picture);
  // Compares the entries with a list of the same length, so having no entries passes as well. Any
  // entry that exists must have status 0, which means that no response was received.
  expect(asked).toMatchObject(asked.map(() => ({ responseStatus: 0 })));
});
