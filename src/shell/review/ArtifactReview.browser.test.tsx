/*
 * Tests the review of a file written by the assistant, in a browser and against a test service.
 * Both tests show a new document and type an unsaved change; then one brings a newer revision and
 * the other asks about the file. A spy on window.confirm answers the question about unsaved
 * changes and counts how often it is asked.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { chatArtifactsApi } from '#features/assistant/artifacts/api.ts';
import { chatTurnsApi } from '#features/assistant/chat/api.ts';
import { toChatInput } from '#features/assistant/chat/input.ts';
import type { ProfileChatArtifact } from '#features/assistant/chat/records.ts';
import { useReviewPane } from '#features/assistant/reviewPane.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ArtifactReview } from './ArtifactReview.tsx';

/**
 * The item's id depends on artifact_id alone, so showing a newer revision updates the same review
 * item.
 */
const show = (artifact: ProfileChatArtifact) =>
  renderElement(
    <ToastProvider>
      <ArtifactReview
        item={{
          kind: 'artifact',
          id: `artifact:${artifact.artifact_id}`,
          title: '',
          seq: 1,
          artifact,
        }}
      />
    </ToastProvider>,
  );

async function writeDocument(): Promise<ProfileChatArtifact> {
  storeTokens(await service.signIn());
  const input = toChatInput('Write a document about the tides');
  return (await chatTurnsApi.chatWithProfileStream({ input })).artifacts[0]!;
}

const editor = page.getByRole('textbox', { name: 'Text of the file' });
const tab = (name: string) => page.getByRole('tab', { name });

async function write(words: string): Promise<void> {
  await tab('Edit').click();
  // Keys go to whatever has the focus, so typing must wait for the editor.
  await expect.element(editor).toHaveFocus();
  await userEvent.keyboard(words);
}

test('shows a newer revision only after the user has finished editing the current one', async () => {
  const ask = vi.spyOn(window, 'confirm').mockReturnValue(true);
  const artifact = await writeDocument();
  show(artifact);
  await write(' Mine.');
  // The change builds on revision 1, the one just written, so the answer is a newer revision of
  // the same file.
  const change = { base_revision: 1, source: 'Theirs.' };
  show(await chatArtifactsApi.updateProfileChatArtifact(artifact.artifact_id, change));
  await expect.element(editor).toHaveTextContent('Mine.');
  expect(ask).not.toHaveBeenCalled();
  // Cancel ends the edit, so panel.dirty turns false and the effect in ArtifactReview opens the
  // waiting revision.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(page.getByRole('document')).toHaveTextContent('Theirs.');
});

test('on a small screen, a question about the file opens the composer, and the user is asked only once about unsaved changes', async () => {
  // Spying again on the same method can return the existing spy, so its earlier calls are cleared
  // before counting.
  const ask = vi.spyOn(window, 'confirm').mockReset().mockReturnValue(true);
  const askAssistant = vi.fn();
  const { setActive, setReviewFloats, openInReview } = useShellLayoutStore.getState();
  setActive(true, true);
  setReviewFloats(true);
  useReviewPane.setState({ askAssistant });
  const artifact = await writeDocument();
  openInReview({ kind: 'artifact', artifact });
  show(artifact);
  await write(' Mine.');
  await tab('Preview').click();
  await page.getByRole('button', { name: 'Ask the assistant' }).click();
  // The pane closes in an animation frame after the question, so this has to poll.
  await expect.poll(() => useShellLayoutStore.getState().reviewOpen).toBe(false);
  expect(askAssistant).toHaveBeenCalledOnce();
  expect(ask).toHaveBeenCalledOnce();
});
