/*
 * Runs the file panel in a browser against the test service, mostly to pin down what happens to
 * typed text when saves, loads and restores overlap. Several tests hold a request, act in the
 * panel or change the file through the API, and then release the request, which fixes the order of
 * events. Direct updates play the part of somebody else, and their base_revision follows the
 * revisions made so far. The last test checks the hook that opens files by itself, with a plain
 * object in place of the controller.
 */
import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { useEffect, useEffectEvent } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { chatTurnsApi } from '../chat/api.ts';
import { toChatInput } from '../chat/input.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { chatArtifactsApi } from './api.ts';
import { ArtifactSidePanel } from './ArtifactSidePanel.tsx';
import { useArtifactAutoOpen } from './useArtifactAutoOpen.ts';
import { useArtifactPanel } from './useArtifactPanel.ts';

const layout = {
  split: true,
  compact: false,
  width: 500,
  max: 900,
  resize: () => undefined,
  resetWidth: () => undefined,
};

function Panel({ artifact }: { artifact: ProfileChatArtifact }) {
  const panel = useArtifactPanel();
  // The effect event sees the latest panel and artifact, so the effect can depend on the id alone
  // and doesn't reopen the file at each render. The button is for opening the same file again.
  const open = useEffectEvent(() => panel.open(artifact));
  useEffect(() => open(), [artifact.artifact_id]);
  return (
    <>
      <button type="button" onClick={() => panel.open(artifact)}>
        Open
      </button>
      <ArtifactSidePanel panel={panel} layout={layout} />
    </>
  );
}

const show = (artifact: ProfileChatArtifact) =>
  renderElement(
    <ToastProvider>
      <Panel artifact={artifact} />
    </ToastProvider>,
  );

async function writeDocument(): Promise<ProfileChatArtifact> {
  const input = toChatInput('Write a document about the tides');
  const { artifacts } = await chatTurnsApi.chatWithProfileStream({ input });
  return artifacts[0]!;
}

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Hides the global document in this module. The locator looks up the element when it is used, so
 * it also finds one that appears later.
 */
const document = () => page.getByRole('document');
const editor = () => page.getByRole('textbox', { name: 'Text of the file' });

beforeEach(async () => storeTokens(await service.signIn()));

test('offers the own text for copying when somebody else has saved the file first', async () => {
  const artifact = await writeDocument();
  const { artifact_id: id } = artifact;
  show(artifact);
  await page.getByRole('tab', { name: 'Edit' }).click();
  // Typed keys go to the focused element, so typing has to wait until the editor has the focus.
  // The cursor is then at the end, and the words are appended.
  await expect.element(editor()).toHaveFocus();
  await userEvent.keyboard(' Mine.');
  // The download contains only saved text.
  await expect.element(page.getByRole('button', { name: 'Download' })).toBeDisabled();
  // Takes the file to revision 2 while the open draft is still based on 1, so the next save
  // conflicts.
  await chatArtifactsApi.updateProfileChatArtifact(id, { base_revision: 1, source: 'Theirs.' });
  await press('Save');
  await expect.element(page.getByRole('button', { name: 'Show the newest version' })).toBeVisible();
  // Saving again doesn't force the text through: the button for the newest version is still there
  // afterwards.
  await press('Save');
  await press('Show the newest version');
  await expect.element(document()).toHaveTextContent('Theirs.');
  await expect.element(page.getByText('Mine.')).toBeVisible();
});

test("keeps text that is typed while a newer revision loads, and doesn't overwrite that revision", async () => {
  const artifact = await writeDocument();
  const { artifact_id: id } = artifact;
  show(artifact);
  const edit = () => page.getByRole('tab', { name: 'Edit' }).click();
  await edit();
  await expect.element(editor()).toHaveFocus();
  await userEvent.keyboard(' First.');
  // Holds the reload that follows the save. The saved text has to be visible without it, and
  // editing has to be possible.
  await service.hold(`GET /profile/chat/artifacts/${id}`);
  await press('Save');
  await expect.element(document()).toHaveTextContent('First.');
  await edit();
  await expect.element(editor()).toHaveFocus();
  await userEvent.keyboard(' Mine.');
  // The save made revision 2, and this makes 3. The held request then brings 3 while the draft is
  // still based on 2, so saving it must conflict instead of overwriting the newer text.
  await chatArtifactsApi.updateProfileChatArtifact(id, { base_revision: 2, source: 'Theirs.' });
  await service.release();
  await expect.element(page.getByText('Version 3', { exact: false })).toBeVisible();

  await expect.element(editor()).toHaveTextContent('Mine.');
  await press('Save');
  await press('Show the newest version');
  await expect.element(document()).toHaveTextContent('Theirs.');
});

test('continues with the saved text when a file is reopened while it is being saved', async () => {
  const artifact = await writeDocument();
  const { artifact_id: id } = artifact;
  show(artifact);
  const edit = () => page.getByRole('tab', { name: 'Edit' }).click();
  const panel = page.getByRole('region', { name: 'File from the assistant' });
  const close = () => panel.getByRole('button', { name: 'Close', exact: true }).click();
  const write = async (words: string) => {
    await edit();
    await expect.element(editor()).toHaveFocus();
    await userEvent.keyboard(words);
  };
  await write(' First.');
  // The file is closed and reopened while this save is on its way. The second edit must start from
  // the text being saved, not from revision 1.
  await service.hold(`PATCH /profile/chat/artifacts/${id}`);
  await press('Save');
  await close();
  await press('Open');
  await service.release();
  await write(' Second.');
  await press('Save');
  await expect.element(document()).toHaveTextContent('First. Second.');

  // The user has closed the file, so text that can't be saved is offered in a toast.
  await write(' Third.');
  await service.hold(`PATCH /profile/chat/artifacts/${id}`);
  await press('Save');
  await close();
  // Two saves have led to revision 3. This update gets ahead of the held save, whose base is then
  // outdated.
  await chatArtifactsApi.updateProfileChatArtifact(id, { base_revision: 3, source: 'Theirs.' });
  await service.release();
  await expect.element(page.getByText('Third.')).toBeVisible();
});

test('offers the text to a user who has left the page only if saving fails', async () => {
  const artifact = await writeDocument();
  const { artifact_id: id } = artifact;
  const saveAndLeave = async (words: string) => {
    show(artifact);
    await page.getByRole('tab', { name: 'Edit' }).click();
    await expect.element(editor()).toHaveFocus();
    await userEvent.keyboard(words);
    await service.hold(`PATCH /profile/chat/artifacts/${id}`);
    await press('Save');
    // Removes the panel while the save is still held. A toast provider remains, so the outcome can
    // still be shown.
    renderElement(<ToastProvider>{null}</ToastProvider>);
  };
  await saveAndLeave(' First.');
  await service.release();
  await expect.element(page.getByText('Saved', { exact: false })).toBeVisible();
  await expect.element(page.getByText('First.')).not.toBeInTheDocument();

  await saveAndLeave(' Second.');
  await chatArtifactsApi.updateProfileChatArtifact(id, { base_revision: 2, source: 'Theirs.' });
  await service.release();
  await expect.element(page.getByText('Second.')).toBeVisible();
});

test('keeps unsaved text on the device until the user discards it', async () => {
  const kept = () => Object.values(localStorage).join();
  show(await writeDocument());
  await page.getByRole('tab', { name: 'Edit' }).click();
  await expect.element(editor()).toHaveFocus();
  await userEvent.keyboard(' Not yet saved.');
  await expect.poll(kept).toContain('Not yet saved.');
  vi.spyOn(window, 'confirm').mockReturnValue(true);
  await press('Cancel');
  await expect.poll(kept).not.toContain('Not yet saved.');
});

test('shows and restores an earlier version', async () => {
  const artifact = await writeDocument();
  const { artifact_id: id } = artifact;
  await chatArtifactsApi.updateProfileChatArtifact(id, { base_revision: 1, source: 'Changed.' });
  show(artifact);
  await expect.element(document()).toHaveTextContent('Changed.');
  await press('Versions');
  await page.getByRole('menuitem', { name: /^Version 1/ }).click();
  await expect.element(document()).toHaveTextContent('The tides');
  // Restoring adds a revision instead of going back: 1 is the original, 2 the change and 3 the
  // restored text. The request is held to check that editing stays locked meanwhile, even in the
  // current version.
  await service.hold(`POST /profile/chat/artifacts/${id}/versions/1:restore`);
  await press('Restore');
  await press('Back to the current one');
  await expect.element(page.getByRole('tab', { name: 'Edit' })).toBeDisabled();
  await service.release();
  await expect.element(page.getByText('Version 3', { exact: false })).toBeVisible();
  await expect.element(document()).toHaveTextContent('The tides');
});

test('keeps text in the next file when an earlier version of the previous file is restored late', async () => {
  const [first, second] = [await writeDocument(), await writeDocument()];
  const { artifact_id: id } = first;
  await chatArtifactsApi.updateProfileChatArtifact(id, { base_revision: 1, source: 'Changed.' });
  show(first);
  await expect.element(document()).toHaveTextContent('Changed.');
  await press('Versions');
  await page.getByRole('menuitem', { name: /^Version 1/ }).click();
  // The restore of the first file ends only after the second was edited. It must not touch the
  // draft of the file that is open by then.
  await service.hold(`POST /profile/chat/artifacts/${id}/versions/1:restore`);
  await press('Restore');
  show(second);
  await page.getByRole('tab', { name: 'Edit' }).click();
  await expect.element(editor()).toHaveFocus();
  await userEvent.keyboard(' Mine.');
  await service.release();
  await press('Save');
  await expect.element(document()).toHaveTextContent('Mine.');
});

test('opens new files of the assistant, but no older ones, and none while there are unsaved changes', () => {
  const opened: string[] = [];
  // Changed in place between renders, so a new value takes effect at the next call of show.
  const panel = {
    artifact: undefined as ProfileChatArtifact | undefined,
    dirty: false,
    open: ({ artifact_id, revision }: ProfileChatArtifact) =>
      void opened.push(`${artifact_id}${revision}`),
  };
  const file = (artifact_id: string, revision = 1) =>
    ({ artifact_id, revision }) as ProfileChatArtifact;
  // Defined once for the whole test, so React sees the same component at each render and the hook
  // keeps what it has seen.
  function Thread({ files, thread = 'one' }: { files: ProfileChatArtifact[]; thread?: string }) {
    useArtifactAutoOpen(panel, files, thread, true);
    return null;
  }
  const show = (...files: ProfileChatArtifact[]) => renderElement(<Thread files={files} />);

  show(file('a'));
  // The file a was there from the start and counts as old. Of the two new files only the last, c,
  // is opened.
  show(file('a'), file('b'), file('c'));
  expect(opened).toEqual(['c1']);
  panel.artifact = file('c');
  // Both a and c have a new revision, but only c, the file in the panel, is opened.
  show(file('a', 2), file('b'), file('c', 2));
  expect(opened).toEqual(['c1', 'c2']);
  panel.dirty = true;
  // The file d appears during unsaved changes and is skipped. The next render has dirty unset, but
  // d is no longer new by then and stays closed.
  show(file('a', 2), file('b'), file('c', 2), file('d'));
  panel.dirty = false;
  show(file('a', 2), file('b'), file('c', 2), file('d'));
  // A different thread starts afresh, so the file it begins with counts as old too.
  renderElement(<Thread thread="two" files={[file('e')]} />);
  expect(opened).toEqual(['c1', 'c2']);
});
