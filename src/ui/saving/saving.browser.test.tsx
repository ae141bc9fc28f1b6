/*
 * Exercises the editor sheet and the hooks for unsaved text, added items and hidden saves in a
 * browser, with real keystrokes and clicks. The small components at the top stand for an app's
 * forms; a test draws one, acts on it, then draws again with other props, or with nothing, to
 * close the form or leave the page. Promises whose resolvers the tests hold keep a save pending
 * until the test ends it. What remains is checked in three places: the form, the toast that offers
 * unsaved text, and `localStorage`. The session and the stored texts are shared by all tests, so
 * the order of a sign-out and other steps matters.
 */
import { type ReactNode, useState } from 'react';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import '#ui/styles/styles.css';
import { Form } from '#ui/form/Form.tsx';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ShownPart } from '#ui/sheet/shownPart.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import type { AutosaveStatus } from './autosave.ts';
import { EditorSheet } from './EditorSheet.tsx';
import { EditStatus } from './EditStatus.tsx';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useFormChanges } from './formChanges.ts';
import type { SaveOutcome } from './saveOutcome.ts';
import { useAddField } from './useAddField.ts';
import { useEdited } from './useEdited.ts';
import { useUnsavedText } from './useUnsavedText.ts';

// Unsaved text is stored on the device only for a signed-in user.
beforeAll(async () => storeTokens(await service.signIn()));

/**
 * The sheet is open only while the user hasn't closed it and `offersUnsaved` isn't set. Setting
 * that prop therefore closes the sheet from outside, without the question that Escape can raise.
 */
function Editor({
  save,
  offersUnsaved,
}: {
  /**
   * Without this function, submitting resolves to `false`, just like a failed save.
   */
  save?: () => Promise<boolean>;
  offersUnsaved?: boolean;
}) {
  const [isOpened, setOpen] = useState(true);
  const [text, setText] = useState('Once');
  return (
    <EditorSheet
      title="Story"
      open={isOpened && !offersUnsaved}
      offersUnsaved={offersUnsaved}
      saving={false}
      onClose={() => setOpen(false)}
    >
      <Form onSubmit={async () => save?.() ?? false}>
        <input data-autofocus="" value={text} onChange={({ target }) => setText(target.value)} />
      </Form>
    </EditorSheet>
  );
}

/** A form that can be edited while it is being saved, and stays open afterwards. */
function OpenForm({
  save,
  saveAfterLeaving,
}: {
  /**
   * Resolves to `false` on failure. The tests never let it reject.
   */
  save: () => Promise<boolean>;
  saveAfterLeaving?: () => Promise<SaveOutcome>;
}) {
  const [text, setText] = useState('');
  const { submit, cancel } = useUnsavedText(text, { saveAfterLeaving });
  return (
    <Form onSubmit={() => submit(save)}>
      <input value={text} onChange={({ target }) => setText(target.value)} />
      <button
        type="button"
        onClick={() => {
          cancel();
          setText('');
        }}
      >
        Cancel
      </button>
    </Form>
  );
}

/**
 * A locator searches the page anew each time it is used, so these can be created before anything
 * is drawn.
 */
const story = page.getByRole('dialog', { name: 'Story' });
const unsaved = page.getByText('What you wrote hasn’t been saved');

/**
 * Called without a child, it takes the form away but keeps the toast provider, which is how the
 * tests leave a page while toasts can still appear.
 */
const drawInPage = (child?: ReactNode) => renderElement(<ToastProvider>{child}</ToastProvider>);
/**
 * Joins the values of all keys, so the tests need not know under which key a text is stored. They
 * look for words of their own instead.
 */
const textsOnDevice = () => Object.values(localStorage).join();

test('closes an unchanged form at once, and asks before it discards typed text', async () => {
  renderElement(<Editor key="read" />);
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(story).not.toBeInTheDocument();

  // Another key makes React mount a new `Editor`. The first one would keep its state, in which the
  // sheet is closed.
  renderElement(<Editor key="written" />);
  await page.getByRole('textbox').fill('Once upon a time');
  await userEvent.keyboard('{Escape}');
  // This button belongs to the question, not to the form. It must lead back to the sheet with the
  // typed text intact.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(page.getByRole('textbox')).toHaveValue('Once upon a time');
  await userEvent.keyboard('{Escape}');
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect.element(story).not.toBeInTheDocument();
});

test('starts afresh when a form is opened again during its closing animation', async () => {
  const drawSheet = (open: boolean) =>
    drawInPage(
      <EditorSheet title="Story" open={open} saving={false} onClose={() => {}}>
        <input />
      </EditorSheet>,
    );
  // The input is uncontrolled, so its text lives only in the DOM element. An empty field at the
  // end proves that the element was created anew.
  drawSheet(true);
  await page.getByRole('textbox').fill('Saved');
  // There is no wait between these two calls, so the sheet opens again before its closing
  // animation can end.
  drawSheet(false);
  drawSheet(true);
  await expect.element(page.getByRole('textbox')).toHaveValue('');
});

test('asks before it discards a choice, unless the original choice has been restored', async () => {
  function Day() {
    const [day, setDay] = useState('Monday');
    // Clicking a button changes no input, so the form has to report its values itself, next to the
    // original ones. Friday differs from Monday and counts as a change; choosing Monday again
    // makes both equal.
    useFormChanges({ day }, { day: 'Monday' });
    return ['Monday', 'Friday'].map((each) => (
      <button key={each} type="button" data-autofocus="" onClick={() => setDay(each)}>
        {each}
      </button>
    ));
  }
  // The sheet stays open whatever this mock is told, so the test counts calls instead of waiting
  // for the dialog to vanish.
  const onClose = vi.fn();
  renderElement(
    <EditorSheet title="Day" open saving={false} onClose={onClose}>
      <Day />
    </EditorSheet>,
  );
  await page.getByRole('button', { name: 'Friday' }).click();
  await userEvent.keyboard('{Escape}');
  await page.getByRole('button', { name: 'Cancel' }).click();
  expect(onClose).not.toHaveBeenCalled();
  await page.getByRole('button', { name: 'Monday' }).click();
  await userEvent.keyboard('{Escape}');
  // Exactly one call: the first Escape only raised the question, and the second one closed at
  // once.
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
});

test('asks only about changes that were made after the last save', async () => {
  renderElement(<Editor save={async () => true} />);
  const field = page.getByRole('textbox');
  await field.fill('Once upon a time');
  await userEvent.keyboard('{Enter}');
  // At this point “Once upon a time” is saved, but “ there was” is not, so Escape must ask. If the
  // save had merely switched the question off, the click on Cancel below would find no button.
  await userEvent.keyboard(' there was{Escape}');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await field.click();
  // Saves the longer text, after which Escape closes the sheet without a question.
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard('{Escape}');
  await expect.element(story).not.toBeInTheDocument();
});

test('asks about the other changed form in the same window after one form has been saved', async () => {
  const onClose = vi.fn<() => void>();
  renderElement(
    <EditorSheet title="Story" open saving={false} onClose={onClose}>
      {['Title', 'Ending'].map((name) => (
        <Form key={name} onSubmit={async () => true}>
          <input aria-label={name} />
        </Form>
      ))}
    </EditorSheet>,
  );
  // Ending is filled first so that the focus is in Title afterwards, and Enter submits only that
  // form.
  await page.getByRole('textbox', { name: 'Ending' }).fill('And so they lived');
  await page.getByRole('textbox', { name: 'Title' }).fill('The boat');
  // The sheet must track changes for each form. If saving Title cleared them for the whole sheet,
  // Escape would close it and lose the text in Ending.
  await userEvent.keyboard('{Enter}{Escape}');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('textbox', { name: 'Ending' }).click();
  await userEvent.keyboard('{Enter}{Escape}');
  await expect.poll(() => onClose.mock.calls).toHaveLength(1);
});

test('drops text that the user discards, even after a failed save', async () => {
  drawInPage(<Editor save={async () => false} />);
  await page.getByRole('textbox').fill('A bad story');
  await userEvent.keyboard('{Enter}');
  // The failed save has put the text on the device. Waiting for this makes sure that there is a
  // stored copy for Discard to remove.
  await expect.poll(textsOnDevice).toContain('A bad story');
  await userEvent.keyboard('{Escape}');
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect.element(story).not.toBeInTheDocument();
  await expect.poll(textsOnDevice).not.toContain('A bad story');
  expect(unsaved.query()).toBeNull();
});

test('offers unsaved text to a user who leaves the page, but not after a sign-out', async () => {
  drawInPage(<Editor />);
  await page.getByRole('textbox').fill('Once upon a time');
  drawInPage();
  await expect.element(unsaved).toBeVisible();
  // Here the sign-out comes after the offer, so a visible toast has to go. In the second half it
  // comes before the user leaves, so no toast may appear at all.
  resetSession();
  await expect.element(unsaved).not.toBeInTheDocument();

  drawInPage(<Editor />);
  await page.getByRole('textbox').fill('Once more');
  resetSession();
  drawInPage();
  // An absent toast can't be waited for. The pause gives one that comes late the time to appear
  // before the check.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(unsaved.query()).toBeNull();
});

test('disables a form while it is being saved, and returns the focus if that fails', async () => {
  function Sheet({ saving }: { saving: boolean }) {
    return (
      <EditorSheet title="Story" open saving={saving} onClose={() => {}}>
        <input data-autofocus="" />
      </EditorSheet>
    );
  }
  renderElement(<Sheet saving={false} />);
  // A live collection, so `field[0]` is the input that is in the document at the time of each
  // check.
  const field = document.getElementsByTagName('input');
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('Once');
  renderElement(<Sheet saving />);
  // These keys must have no effect, as the sheet is being saved.
  await userEvent.keyboard(' upon');
  expect(field[0]!.value).toBe('Once');
  renderElement(<Sheet saving={false} />);
  // Nothing is clicked before typing. “Once” can become “Once more” only if the focus has returned
  // to the field by itself.
  await userEvent.keyboard(' more');
  expect(field[0]!.value).toBe('Once more');
});

test('offers unsaved text when the form closes because the user went back', async () => {
  const texts = ['The first chapter', 'The last chapter'];
  for (const text of texts) {
    drawInPage(<Editor />);
    // Both rounds use the same mounted `Editor`, which still holds the text of the round before.
    // `fill` replaces it.
    await page.getByRole('textbox').fill(text);
    drawInPage(<Editor offersUnsaved />);
    await expect.element(story).not.toBeInTheDocument();
    await expect.element(page.getByText(text)).toBeVisible();
  }
  // The second text must not replace the first one on the device.
  for (const text of texts) expect(textsOnDevice()).toContain(text);
  // The newest text is discarded first, and then the older one must be in view. `toReversed`
  // returns a copy, so `texts` keeps its order.
  for (const text of texts.toReversed()) {
    await expect.element(page.getByText(text)).toBeVisible();
    await page.getByRole('button', { name: 'Discard' }).click();
    await expect.element(page.getByText(text)).not.toBeInTheDocument();
    expect(textsOnDevice()).not.toContain(text);
  }
});

test.each([
  { words: 'A saved story', isSaved: true },
  { words: 'A lost story', isSaved: false },
])(
  'offers the text of a form that closes during a save only if the save fails: $words',
  async ({ words, isSaved }) => {
    // The executor of a promise runs at once, so `end` is assigned before anything can call it.
    let end!: (saved: boolean) => void;
    const saving = new Promise<boolean>((resolve) => (end = resolve));
    // Only the value of `ShownPart` changes between the two calls. The `Editor` keeps its key and
    // its place in the tree, and its sheet closes because another part is shown.
    const drawPart = (part: string) =>
      renderElement(
        <ToastProvider>
          <ShownPart value={part}>
            <Editor key={words} save={() => saving} />
          </ShownPart>
        </ToastProvider>,
      );
    drawPart('first');
    await page.getByRole('textbox').fill(words);
    await userEvent.keyboard('{Enter}');
    drawPart('second');
    await expect.element(story).not.toBeInTheDocument();
    // Ends the save only after the sheet has gone, so the result reaches a form that is already
    // closed.
    end(isSaved);
    await saving;
    if (isSaved) {
      // Once the stored copy has gone, the save has been dealt with, and the missing toast in the
      // next line means something.
      await expect.poll(textsOnDevice).not.toContain(words);
      expect(unsaved.query()).toBeNull();
    } else {
      await expect.element(unsaved).toBeVisible();
      expect(textsOnDevice()).toContain(words);
    }
  },
);

test('offers the text to a user who leaves during a save only if the save fails', async () => {
  // Leaves the page with the save still pending and returns the function that ends it. The key
  // gives each call an `Editor` of its own.
  async function leaveWhileSaving(words: string): Promise<(saved: boolean) => void> {
    let end!: (saved: boolean) => void;
    const saving = new Promise<boolean>((resolve) => (end = resolve));
    drawInPage(<Editor key={words} save={() => saving} />);
    await page.getByRole('textbox').fill(words);
    await userEvent.keyboard('{Enter}');
    drawInPage();
    return end;
  }
  // Both saves are pending at the same time. The first one succeeds while the second is still
  // open, so no toast may appear until `failed(false)` is called.
  const [saved, failed] = [await leaveWhileSaving('Saved'), await leaveWhileSaving('Failed')];
  saved(true);
  await expect.poll(textsOnDevice).not.toContain('Saved');
  await expect.element(unsaved).not.toBeInTheDocument();
  failed(false);
  await expect.element(unsaved).toBeVisible();
});

test('offers text that was typed during a save to a user who leaves, even if the save succeeds', async () => {
  let end!: (saved: boolean) => void;
  const saving = new Promise<boolean>((resolve) => (end = resolve));
  drawInPage(<OpenForm save={() => saving} />);
  await page.getByRole('textbox').fill('Once');
  // Enter sends “Once”, and “ more” is typed while that save is pending. Its success covers only
  // the sent text, so “Once more” is still unsaved.
  await userEvent.keyboard('{Enter} more');
  drawInPage();
  end(true);
  await expect.element(page.getByText('Once more')).toBeVisible();
  expect(textsOnDevice()).toContain('Once more');
});

test('after a sign-out during a failing save, neither saves nor offers the text', async () => {
  let fail!: () => void;
  const saving = new Promise<boolean>((resolve) => (fail = () => resolve(false)));
  // Would report success if it were called, so the test has to check the calls: a missing toast
  // alone could also mean that the text was saved after the sign-out.
  const saveAfterLeaving = vi.fn(async () => 'saved' as const);
  drawInPage(<OpenForm save={() => saving} saveAfterLeaving={saveAfterLeaving} />);
  await page.getByRole('textbox').fill('A secret');
  await userEvent.keyboard('{Enter}');
  drawInPage();
  // The session ends between leaving and the failure. What happens after the failure must depend
  // on the session at that time, not on the one in which the text was typed.
  resetSession();
  fail();
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(saveAfterLeaving).not.toHaveBeenCalled();
  expect(unsaved.query()).toBeNull();
});

test('offers the text to a user who cancels only if saving the text has failed', async () => {
  const save = vi.fn<() => Promise<boolean>>();
  drawInPage(<OpenForm save={save} />);
  const cancel = page.getByRole('button', { name: 'Cancel' });
  const write = (words: string) => page.getByRole('textbox').fill(words);
  // One result for each submission: the first Enter fails and leads to the offer, then the double
  // Enter below fails once and succeeds once.
  save.mockResolvedValueOnce(false).mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await write('Once upon a time');
  await userEvent.keyboard('{Enter}');
  await cancel.click();
  await expect.element(unsaved).toBeVisible();
  await page.getByRole('button', { name: 'Discard' }).click();

  // Cancelled without an attempt to save, so this text must not be offered either. The last check
  // of the test covers it too.
  await write('Never sent');
  await cancel.click();
  await write('Sent again');
  await userEvent.keyboard('{Enter}{Enter}');
  // One call from the first part and two from the double Enter. “Never sent” adds none.
  await expect.poll(() => save.mock.calls).toHaveLength(3);
  await cancel.click();
  await expect.element(unsaved).not.toBeInTheDocument();
});

test.each([
  { outcome: 'returns to its empty field', goOn: async () => {}, inField: 'Oars' },
  {
    outcome: 'is offered to a user who has written the next one',
    // The field is empty and still has the focus, so the next item can be typed without a click.
    // “Oars” must not overwrite it when it comes back.
    goOn: () => userEvent.keyboard('Sails'),
    inField: 'Sails',
  },
  {
    outcome: 'is offered to a user who has left the page',
    goOn: async () => void drawInPage(),
    inField: undefined,
  },
])('an item that cannot be saved $outcome', async ({ goOn, inField }) => {
  // Does nothing until an item is submitted; then it becomes the function that ends that save with
  // `false`.
  let fail = () => {};
  function AddForm() {
    const { value, change, submit } = useAddField(
      () => new Promise((resolve) => (fail = () => resolve(false))),
    );
    return (
      <Form onSubmit={submit}>
        <input value={value} onChange={({ target }) => change(target.value)} />
      </Form>
    );
  }
  drawInPage(<AddForm />);
  const field = page.getByRole('textbox');
  await field.click();
  await userEvent.keyboard('Oars{Enter}');
  // The field is emptied before the save has ended. Without this wait, “Sails” could be added to
  // the end of “Oars”.
  await expect.element(field).toHaveValue('');
  await goOn();
  fail();
  if (inField) await expect.element(field).toHaveValue(inField);
  if (inField === 'Oars') await expect.element(unsaved).not.toBeInTheDocument();
  else await expect.element(page.getByText('Oars')).toBeVisible();
});

interface StorySheetProps {
  open: boolean;
  onClose: () => void;
  /**
   * Reports a failure by rejecting, unlike the `save` functions above, which resolve to `false`.
   */
  send: (story: string) => Promise<void>;
}

/**
 * Stays open after a failure and calls `onClose` only after a success. The focus starts in Title
 * while the tests type in Text, so a restored focus can be told from the initial one.
 */
function StorySheet({ open, onClose, send }: StorySheetProps) {
  const { saving, save } = useSaving();
  const [text, setText] = useState('');
  async function submit(): Promise<boolean> {
    const isSaved = await save(() => send(text), 'Not saved');
    if (isSaved) onClose();
    return isSaved;
  }
  return (
    <EditorSheet hidesWhileSaving title="Story" open={open} saving={saving} onClose={onClose}>
      <Form onSubmit={submit}>
        <input aria-label="Title" data-autofocus="" />
        <input aria-label="Text" value={text} onChange={({ target }) => setText(target.value)} />
        <button>Save</button>
      </Form>
    </EditorSheet>
  );
}

/** A page on which each story can be written while the last one is being saved. */
function Stories({ send }: Pick<StorySheetProps, 'send'>) {
  // As `opening` is the key of the sheet, a new opening gets an empty form. The sheet of an
  // earlier story can still call `onClose` when its save ends, and that must not close the newer
  // one.
  const { opening, edited, edit, close } = useEdited();
  return (
    <>
      <button onClick={() => edit({})}>New story</button>
      <button onClick={close}>Other page</button>
      <input aria-label="Search" />
      <StorySheet key={opening} open={edited !== undefined} onClose={close} send={send} />
    </>
  );
}

describe('a sheet that is hidden while its form is being saved', () => {
  const opener = page.getByRole('button', { name: 'New story' });
  const field = page.getByRole('textbox', { name: 'Text' });
  const search = page.getByRole('textbox', { name: 'Search' });
  /** Ends the save of each story. */
  const ends = new Map<string, { resolve: () => void; reject: () => void }>();

  // Returns while the save is pending, the sheet is hidden and the focus is back on the button
  // that opened it. Each test needs a text of its own, as that text is the key in `ends`.
  async function submitStory(text: string): Promise<void> {
    drawInPage(
      <Stories
        send={(story) =>
          new Promise((resolve, reject) => void ends.set(story, { resolve, reject }))
        }
      />,
    );
    await opener.click();
    await field.fill(text);
    await userEvent.keyboard('{Enter}');
    await expect.element(opener).toHaveFocus();
    expect(isDialogOpen()).toBe(false);
  }

  test('makes room for the next form, which the end of the first save leaves open', async () => {
    await submitStory('The boat');
    // The focus is on the opener, so Enter presses it and opens the second form.
    await userEvent.keyboard('{Enter}');
    await field.fill('The sail');
    ends.get('The boat')!.resolve();
    // Shows that the end of the first save has been handled. Only then does the next check prove
    // that the second form survived it.
    await expect.poll(textsOnDevice).not.toContain('The boat');
    await expect.element(field).toHaveValue('The sail');
    await userEvent.keyboard('{Enter}');
    ends.get('The sail')!.resolve();
    await expect.poll(textsOnDevice).not.toContain('The sail');
    await expect.element(story).not.toBeInTheDocument();
    await expect.element(unsaved).not.toBeInTheDocument();
  });

  test('comes back as it was if the save fails, with the focus in the same field', async () => {
    await submitStory('The storm');
    ends.get('The storm')!.reject();
    await expect.element(field).toHaveFocus();
    await expect.element(field).toHaveValue('The storm');
    // Goes on typing without a click. The save is found under “The storm!” only if the caret was
    // still at the end of the same field.
    await userEvent.keyboard('!{Enter}');
    ends.get('The storm!')!.resolve();
    await expect.element(story).not.toBeInTheDocument();
    await expect.element(unsaved).not.toBeInTheDocument();
  });

  test('comes back even if the save fails before the focus has left the hidden field', async () => {
    // Rejects at once, so `submitStory` can't be used: it waits for the focus to return to the
    // opener, which may never happen here.
    drawInPage(<Stories send={() => Promise.reject(new Error('Offline'))} />);
    await opener.click();
    await field.fill('The gale');
    await userEvent.keyboard('{Enter}');
    await expect.element(page.getByText('Not saved')).toBeInTheDocument();
    await expect.element(field).toBeVisible();
  });

  test.each([
    { place: 'in a field of the page', words: 'The lake', go: () => search.click() },
    { place: 'in the next form', words: 'The river', go: () => opener.click() },
    {
      place: 'on another page',
      words: 'The sea',
      go: () => page.getByRole('button', { name: 'Other page' }).click(),
    },
  ])('leaves its text in a toast if the save fails while the user is $place', async (step) => {
    await submitStory(step.words);
    await step.go();
    // Remembered before the failure, because the toast must not take the focus from where the user
    // is now.
    const focused = document.activeElement;
    ends.get(step.words)!.reject();
    await expect.element(unsaved).toBeInTheDocument();
    await expect.element(page.getByText(step.words)).toBeInTheDocument();
    expect(document.activeElement).toBe(focused);
  });

  test('shows a toast until a slow save has ended', async () => {
    await submitStory('The flood');
    const notice = page.getByText('Saving…');
    await expect.element(notice).toBeVisible();
    ends.get('The flood')!.resolve();
    await expect.element(notice).not.toBeInTheDocument();
  });
});

test('keeps the status in view while the user writes at the beginning of a long text', async () => {
  const nothing = () => {};
  renderElement(
    <div style={{ height: 300, overflowY: 'auto' }}>
      <textarea style={{ display: 'block', height: 2000 }} />
      <EditStatus status="conflict" onRetry={nothing} onLoadLatest={nothing} />
    </div>,
  );
  // The textarea alone is 2000 pixels high, so in the normal flow the status would lie far below
  // the box of 300 pixels.
  const { bottom } = page.getByRole('status').element().getBoundingClientRect();
  expect(bottom).toBeLessThanOrEqual(300);
  // A top of 0 shows that the box hasn't been scrolled and starts at the top of the window, which
  // makes 300 its lower edge.
  expect(page.getByRole('textbox').element().getBoundingClientRect().top).toBe(0);
});

test("the text below doesn't move while a text is being saved, so that a click on it isn't lost", () => {
  const nothing = () => {};
  const topBelow = (status: AutosaveStatus) => {
    renderElement(
      <>
        <EditStatus status={status} onRetry={nothing} onLoadLatest={nothing} />
        <p>Next text</p>
      </>,
    );
    return page.getByText('Next text').element().getBoundingClientRect().top;
  };
  const states = ['idle', 'pending', 'saving', 'saved'] as const;
  // The set holds one number only if the paragraph has the same top in all four states.
  expect(new Set(states.map(topBelow)).size).toBe(1);
});
