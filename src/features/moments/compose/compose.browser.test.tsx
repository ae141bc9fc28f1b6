/*
 * Runs the note composer and the capture sheet in a browser and checks what becomes of a draft:
 * when it is kept, restored, cleared or sent. Tests pass in `submit`, which records a submission
 * in `sent`, waits for `arrival` and then returns `answer`, so a test decides when a save ends and
 * whether it succeeds. To imitate a user who leaves and comes back, a test calls `undraw` and then
 * draws the component again. The hooks reset these shared variables around the tests, while the
 * sign-in and the folder "Boats" are made once for all of them.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { knowledgeFoldersApi } from '#features/knowledge/api.ts';
import { readNoteDraft } from './noteDrafts.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastContext } from '#ui/toast/useToast.ts';
import { useCaptureDrafts } from './captureDrafts.ts';
import { CaptureComposer } from './CaptureComposer.tsx';
import { QuickNoteEntry } from './QuickNoteEntry.tsx';
import type { ComposeSubmission, SubmitCompose } from './submission.ts';

/**
 * Also part of the storage key that the test for too long notes writes to.
 */
const owner = '7';
const sent: ComposeSubmission[] = [];
let answer: boolean;
/**
 * While this is undefined, a save ends almost at once. A test that needs a save in progress sets a
 * promise here and resolves it later.
 */
let arrival: Promise<void> | undefined;
/**
 * Records the submission before it waits, so that a test can see that a save has begun while its
 * result is still open. `answer` is read after the wait.
 */
const submit: SubmitCompose = async (submission) => {
  sent.push(submission);
  await arrival;
  return answer;
};

// The tokens must be stored first, so that the folder is created within the session.
beforeAll(async () => {
  storeTokens(await service.signIn());
  await knowledgeFoldersApi.createKnowledgeFolder('Boats');
});
beforeEach(() => {
  sent.length = 0;
  answer = true;
  arrival = undefined;
});
afterEach(() => {
  // Unmount before clearing the storage, because the note stores its draft when it unmounts.
  undraw();
  // A draft left in the storage would make the next test start with the open editor instead of the
  // folded button.
  sessionStorage.clear();
});

/**
 * The button "Elsewhere" gives the focus a place outside the note, which an empty note needs in
 * order to fold. It comes after the note, so Shift+Tab leads from it back into the note.
 */
const drawNote = (onSubmit = submit) =>
  renderElement(
    <main tabIndex={-1}>
      <QuickNoteEntry owner={owner} onSubmit={onSubmit} placeholder="Jot it down" />
      <button>Elsewhere</button>
    </main>,
  );
/**
 * Found while the composer is folded, when the placeholder text is the name of a button. The title
 * field exists only while the composer is unfolded.
 */
const start = page.getByRole('button', { name: 'Jot it down' });
const note = page.getByRole('textbox', { name: 'Quick note' });
const title = page.getByRole('textbox', { name: 'Title' });

test('restores an unfinished note when the user comes back, and keeps the draft until it is saved', async () => {
  drawNote();
  await start.click();
  await expect.element(note).toHaveFocus();
  await userEvent.keyboard('Ask **Mei** for the posters');
  undraw();
  expect(readNoteDraft(owner)?.markdown).toBe('Ask **Mei** for the posters');

  drawNote();
  await expect.element(note).toHaveTextContent('Ask Mei for the posters');
  // A restored draft opens without `autoFocus`, so coming back to the page must not take the
  // focus.
  await expect.element(note).not.toHaveFocus();
  answer = false;
  await note.click();
  await userEvent.keyboard('{ControlOrMeta>}{Enter}{/ControlOrMeta}');
  await expect.poll(() => sent).toHaveLength(1);
  // Changed after the first submission was recorded, so that one is refused and its text returns
  // to the editor. The click on "Save" then sends the same note again, as `sent[1]`.
  answer = true;
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.element(note).toHaveTextContent('');
  // The focus stays in the editor, so that the user can write the next note at once.
  await expect.element(note).toHaveFocus();
  // The title comes from the plain text, so it lacks the asterisks that `text` keeps. `toEqual`
  // ignores properties that are undefined, so the missing folder's id and name needn't be listed.
  expect(sent[1]).toEqual({
    title: 'Ask Mei for the posters',
    text: 'Ask **Mei** for the posters',
    uri: '',
    files: [],
    knowledge: { tags: [] },
  });
  expect(readNoteDraft(owner)).toBeUndefined();
});

test('dictation continues a restored note at its end, and typing continues after the dictated text', async () => {
  drawNote();
  await start.click();
  await expect.element(note).toHaveFocus();
  await userEvent.keyboard('The patient came.');
  undraw();
  drawNote();
  await page.getByRole('button', { name: 'Dictate' }).click();
  // The dictated words aren't fixed here. The pattern checks that they follow the restored text
  // after a single space.
  await expect.element(note).toHaveTextContent(/^The patient came\. \S/);
  await page.getByRole('button', { name: 'Finish dictation' }).click();
  await expect.element(note).toHaveFocus();
  await userEvent.keyboard(' RR 140/90');
  await expect.element(note).toHaveTextContent(/^The patient came\. \S.* RR 140\/90$/);

  // The focus stays in the title if the user goes there before the dictation has ended.
  const dictate = page.getByRole('button', { name: 'Dictate' });
  await dictate.click();
  const finish = page.getByRole('button', { name: 'Finish dictation' });
  await expect.element(finish).toBeVisible();
  // These two direct calls run without a pause, so the title has the focus before the end of the
  // dictation is rendered. Its `onFocus` clears `refocuses`, which could otherwise pull the focus
  // back into the editor.
  (finish.element() as HTMLElement).click();
  (title.element() as HTMLElement).focus();
  // The button "Dictate" is back once the dictation has ended. Checked earlier, the focus would
  // prove nothing.
  await expect.element(dictate).toBeVisible();
  await expect.element(title).toHaveFocus();
});

test('attaches a file that is dropped on the folded note', async () => {
  const place = drawNote();
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(new File(['plan'], 'plan.txt', { type: 'text/plain' }));
  // Without `cancelable`, `preventDefault` would have no effect and `defaultPrevented` would stay
  // false.
  const drop = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true });
  place.querySelector('section')!.dispatchEvent(drop);
  expect(drop.defaultPrevented).toBe(true);
  await page.getByRole('button', { name: 'Delete plan.txt' }).click();
  // Without its only file the note is empty, so it may be folded or still open. Either is
  // accepted.
  await expect.element(start.or(note)).toBeVisible();
});

test('attaches a pasted picture, but not the picture of copied table cells', async () => {
  drawNote();
  await start.or(note).first().click();
  // Puts a picture and HTML on the clipboard together. The HTML decides: if it contains text, the
  // text is inserted and the picture ignored; if it is just an image, the picture is attached.
  const paste = (name: string, html: string) => {
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File(['picture'], name, { type: 'image/png' }));
    clipboardData.setData('text/html', html);
    note
      .element()
      .dispatchEvent(
        new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
      );
  };
  await expect.element(note).toBeVisible();
  paste('cells.png', '<p>Tides</p>');
  paste('sea.png', '<img src="blob:https://example.org/1">');
  await expect.element(page.getByRole('button', { name: 'Delete sea.png' })).toBeVisible();
  paste('page.png', '<img src="https://example.org/sea.png" alt="The sea">');
  await page.getByRole('button', { name: 'Delete page.png' }).click();
  await expect.element(note).toHaveTextContent('Tides');
  expect(page.getByRole('button', { name: 'Delete cells.png' }).query()).toBeNull();
  // The pasted image must become an attachment, and not also appear inside the text.
  expect(note.element().querySelector('img[src]')).toBeNull();
  await page.getByRole('button', { name: 'Delete sea.png' }).click();
});

test('does not save a note with a file again if the user comes back while it is being saved', async () => {
  let arrive = () => {};
  arrival = new Promise((resolve) => (arrive = resolve));
  drawNote();
  await start.click();
  await expect.element(note).toHaveFocus();
  // A file makes `save` wait for the result with the editor locked. A note without files would be
  // cleared at once.
  await userEvent.upload(document.querySelector('input[type="file"]')!, new File(['a'], 'a.txt'));
  await userEvent.type(note, 'Ask Mei{ControlOrMeta>}{Enter}{/ControlOrMeta}');
  await expect.poll(() => sent).toHaveLength(1);
  undraw();

  drawNote();
  await expect.element(note).toHaveTextContent('Ask Mei');
  // The draft is still shown, but `pendingNote` makes the new composer busy, so it can't be edited
  // or sent again.
  await expect.element(note).toHaveAttribute('contenteditable', 'false');
  arrive();
  // When the earlier save ends, the `key` in `QuickNoteEntry` changes and the composer is mounted
  // afresh. It finds no draft, so it starts folded.
  await expect.element(start).toBeEnabled();
  expect(readNoteDraft(owner)).toBeUndefined();
  expect(sent).toHaveLength(1);
});

const saveKeys = '{ControlOrMeta>}{Enter}{/ControlOrMeta}';

test('the next notes can be written while one is being saved, and unsaved notes return in front of them', async () => {
  // Holds the resolver of each submission in the order of sending, so that the test can answer
  // them one by one.
  const answers: ((isSaved: boolean) => void)[] = [];
  const waitForAnswer: SubmitCompose = (submission) => {
    sent.push(submission);
    return new Promise((resolve) => answers.push(resolve));
  };
  drawNote(waitForAnswer);
  await start.click();
  await title.fill('Shopping');
  await note.click();
  // Presses undo right after saving. The saved text must not come back, because clearing the
  // editor is kept out of its history.
  await userEvent.keyboard(`- Milk${saveKeys}{ControlOrMeta>}z{/ControlOrMeta}`);
  await expect.element(note).toHaveTextContent('');
  await userEvent.keyboard(`Call Agnes${saveKeys}Ask Mei${saveKeys}`);
  await title.fill('Boats');
  await note.click();
  // Moves the caret four characters to the left, in front of "oars", to show later that returning
  // notes don't move it.
  await userEvent.keyboard('- Two oars{ArrowLeft>4/}');
  // Notes are sent one at a time: the second submission appears after the first is answered. "-
  // Milk" fails, "Call Agnes" is saved and "Ask Mei" fails.
  for (const [index, isSaved] of [false, true, false].entries()) {
    await expect.poll(() => answers).toHaveLength(index + 1);
    answers[index]!(isSaved);
  }
  // The failed notes return in their order, in front of the current text. "Shopping" becomes part
  // of the text, because the title field already holds "Boats".
  await expect.element(note).toHaveTextContent('ShoppingMilkAsk MeiTwo oars');
  await userEvent.keyboard('new ');
  await expect.element(note).toHaveTextContent('ShoppingMilkAsk MeiTwo new oars');
  await expect.element(title).toHaveValue('Boats');
  expect(sent.map(({ text }) => text)).toEqual(['- Milk', 'Call Agnes', 'Ask Mei']);
});

// The last value of each row is the expected number of toasts. `leave` runs after the composer is
// gone but before the save fails, so no editor can take the note back.
test.each([
  ['is offered to a user who has left the page', () => {}, 1],
  ['is not shown after a sign-out', resetSession, 0],
])('a note that cannot be saved %s', async (_case, leave, offers) => {
  let arrive = () => {};
  arrival = new Promise((resolve) => (arrive = resolve));
  answer = false;
  const showToast = vi.fn(() => () => {});
  renderElement(
    <ToastContext value={showToast}>
      <QuickNoteEntry owner={owner} onSubmit={submit} placeholder="Jot it down" />
    </ToastContext>,
  );
  await start.click();
  await expect.element(note).toHaveFocus();
  await userEvent.keyboard(`Ask Mei${saveKeys}`);
  undraw();
  leave();
  arrive();
  // A fixed wait is needed, because polling for zero calls would succeed before the save has
  // failed.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(showToast).toHaveBeenCalledTimes(offers);
});

test('folds an empty note when the user leaves it, but not a note with a folder', async () => {
  drawNote();
  await start.click();
  await expect.element(title).toBeVisible();
  // A click beside the buttons of the note doesn't leave the note. In Safari, nor does a click on a button.
  await page.getByRole('region', { name: 'Quick note' }).click({ position: { x: 4, y: 4 } });
  await expect.element(title).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(title).not.toBeInTheDocument();
  (page.getByRole('button', { name: 'Elsewhere' }).element() as HTMLElement).focus();
  // Reaches the folded button by keyboard. Its `onFocus` then opens the editor without a click.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.element(title).toBeVisible();
  await page.getByRole('button', { name: 'Elsewhere' }).click();
  await expect.element(title).not.toBeInTheDocument();

  // A chosen folder counts as content, so the note stays open when the focus leaves, though it has
  // no text.
  await start.click();
  await page.getByRole('button', { name: 'Folder · No folder' }).click();
  await page.getByRole('menuitemradio', { name: 'Boats' }).click();
  await expect.element(page.getByRole('button', { name: 'Folder · Boats' })).toBeVisible();
  await page.getByRole('button', { name: 'Elsewhere' }).click();
  await expect.element(title).toBeVisible();
});

test('shows folders that were renamed or deleted while the note was open', async () => {
  const { id } = await knowledgeFoldersApi.createKnowledgeFolder('Oars');
  drawNote();
  await start.click();
  await page.getByRole('button', { name: 'Folder · No folder' }).click();
  await page.getByRole('menuitemradio', { name: 'Oars' }).click();
  // Renames the folder behind the back of the open note. The button keeps the old name until its
  // menu is opened, and then follows the folder to its new name.
  await knowledgeFoldersApi.renameKnowledgeFolder(id, 'Paddles');
  await page.getByRole('button', { name: 'Folder · Oars' }).click();
  await expect.element(page.getByRole('menuitemradio', { name: 'Paddles' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Folder · Paddles' })).toBeVisible();

  await knowledgeFoldersApi.deleteKnowledgeFolder(id);
  await page.getByRole('button', { name: 'Folder · Paddles' }).click();
  await expect.element(page.getByRole('menuitemradio', { name: 'No folder' })).toBeChecked();
  await userEvent.keyboard('{Escape}');
  await title.fill('Rowing');
  await note.fill('Out at dawn');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => sent).toHaveLength(1);
  // The deleted folder must not be sent with the note.
  expect(sent[0]!.knowledge?.folder_id).toBeUndefined();
});

test('does not send a note that is too long for the service', async () => {
  const markdown = 'a'.repeat(100_001);
  // Writes the draft straight to the storage before drawing, which spares typing 100001 characters
  // and makes the composer start open.
  sessionStorage.setItem(`vorlane.ui2.noteDraft.${owner}`, JSON.stringify({ title: '', markdown }));
  drawNote();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.element(page.getByText('Characters: 100001')).toHaveAttribute('data-over');
  expect(sent).toEqual([]);
});

// `form(false)` closes the sheet and `undraw` removes it altogether. The input survives both, even
// when it isn't a valid link, because the draft lives in a store outside the form.
test('keeps the draft while the sheet or its page is closed, and asks for a valid link', async () => {
  const form = (open: boolean) =>
    renderElement(
      <CaptureComposer mode="link" busy={false} open={open} onClose={() => {}} onSubmit={submit} />,
    );
  form(true);
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toBeDisabled();
  await expect.element(page.getByText('Paste a link first')).toBeVisible();
  await page.getByRole('textbox', { name: 'Link' }).fill('example.com');
  await expect.element(page.getByText('Enter a whole address')).toBeVisible();
  form(false);
  await expect.element(save).not.toBeInTheDocument();
  undraw();
  form(true);
  await expect.element(page.getByRole('textbox', { name: 'Link' })).toHaveValue('example.com');
  await page.getByRole('textbox', { name: 'Link' }).fill('https://example.com');
  await save.click();
  await expect.poll(() => sent).toMatchObject([{ uri: 'https://example.com' }]);
  await expect.element(page.getByRole('textbox', { name: 'Link' })).toHaveValue('');
});

test('does not save a draft twice if the user comes back while it is being saved', async () => {
  const form = () =>
    renderElement(
      <CaptureComposer mode="link" busy={false} onClose={() => {}} onSubmit={submit} />,
    );
  const link = page.getByRole('textbox', { name: 'Link' });
  let arrive = () => {};
  arrival = new Promise((resolve) => (arrive = resolve));
  form();
  await link.fill('https://example.com/slow');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => sent).toHaveLength(1);
  undraw();
  form();
  await expect.element(link).toHaveValue('https://example.com/slow');
  // `isSaving` is kept in the store with the draft, so a newly drawn form knows about the save
  // that the earlier one began.
  await expect.element(link).toBeDisabled();
  arrive();
  await expect.element(link).toBeEnabled();
  await expect.element(link).toHaveValue('');
});

test('shows a message when a note has no room for all picked files', async () => {
  const showToast = vi.fn(() => () => {});
  // The store outlives the forms, so the test makes sure that it starts without files.
  useCaptureDrafts.getState().changeDraft('multimodal', { files: [] });
  renderElement(
    <ToastContext value={showToast}>
      <CaptureComposer mode="multimodal" busy={false} onSubmit={submit} />
    </ToastContext>,
  );
  // The names run from `0.txt` to `20.txt`. With room for 20 files, `19.txt` is the last one
  // accepted and `20.txt` is left out.
  const files = Array.from({ length: 21 }, (_, index) => new File(['a'], `${index}.txt`));
  await userEvent.upload(document.querySelector('input[type="file"]')!, files);
  await expect.element(page.getByText(/^19/)).toBeVisible();
  await expect.element(page.getByText('20.txt')).not.toBeInTheDocument();
  const said = [expect.stringContaining('up to 20 files'), expect.any(String)];
  await expect.poll(() => showToast.mock.calls).toContainEqual(said);
});
