/*
 * Asks the service to rewrite one line by the user's instruction, and hands an accepted proposal
 * to the parent. `generate` sends the text with its size in bytes and keeps the answer in
 * `proposal`, which makes the preview appear. `apply` then compares the hash in the proposal with
 * the hash of the current text, so that a proposal made from an older text can't replace newer
 * words. Sending again or typing another instruction replaces or clears the proposal.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { type KeyboardEvent, useState } from 'react';
import { inlineEditsApi } from '#features/summary/inlineEdits/api.ts';
import type { InlineEditProposal, InlineEditTarget } from '#features/summary/inlineEdits/calls.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { isComposing } from '#ui/environment/isComposing.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface TranscriptRewriteProps {
  text: string;
  target: InlineEditTarget;
  /** Whether the transcript is being saved, so that the line can't be replaced. */
  disabled: boolean;
  onApply: (text: string) => void;
}

/**
 * Both the length in the request and the hash count UTF-8 bytes, not UTF-16 code units: "é" has a
 * `length` of 1 but gives 2 bytes.
 */
const bytesOf = (text: string): Uint8Array => new TextEncoder().encode(text);

/** Form that lets AI rewrite a line. The user then accepts or discards the proposal. */
export function TranscriptRewrite({ text, target, disabled, onApply }: TranscriptRewriteProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [instruction, setInstruction] = useState('');
  const [proposal, setProposal] = useState<InlineEditProposal>();
  const { saving: generating, save: attempt } = useSaving();
  const trimmedInstruction = instruction.trim();

  async function generate(): Promise<void> {
    // The disabled button doesn't stop the Enter key, so a blank instruction has to be turned away
    // here, too.
    if (!trimmedInstruction) return;
    await attempt(async () => {
      const made = await inlineEditsApi.generateInlineEdit({
        target,
        source_text: text,
        start_offset: 0,
        length: bytesOf(text).length,
        instruction: trimmedInstruction,
      });
      setProposal(made);
    }, t('common.generateFailed'));
  }
  function generateByKey(event: KeyboardEvent): void {
    // While an input method composes a character, Enter confirms that character and must not send
    // the instruction.
    if (event.key !== 'Enter' || isComposing(event.nativeEvent)) return;
    event.preventDefault();
    void generate();
  }
  function apply({ source_sha256, replacement_text }: InlineEditProposal): void {
    // The line stays editable while a proposal is shown, and `text` is its value at the last
    // render. An empty `replacement_text` is passed on as it is.
    if (bytesToHex(sha256(bytesOf(text))) === source_sha256) {
      onApply(replacement_text);
      return;
    }
    setProposal(undefined);
    show(t('detail.inlineEditStale'), 'error');
  }

  return (
    <div className="grid gap-2">
      <div className="flex flex-wrap gap-2">
        <input
          autoFocus
          className="vl-input min-w-0 grow basis-[12rem] py-1.5"
          aria-label={t('detail.inlineEditPlaceholder')}
          placeholder={t('detail.inlineEditPlaceholder')}
          value={instruction}
          // Use `readOnly`, because a disabled field would lose the focus.
          readOnly={generating}
          onChange={({ target: { value } }) => {
            setInstruction(value);
            // The proposal answers the previous instruction, so it goes as soon as the instruction
            // changes.
            setProposal(undefined);
          }}
          onKeyDown={generateByKey}
        />
        <Button
          size="sm"
          variant="secondary"
          disabled={!trimmedInstruction}
          loading={generating}
          onClick={() => void generate()}
        >
          {t('detail.inlineEditGenerate')}
        </Button>
      </div>
      {proposal && (
        <div className="grid gap-2 rounded-md border border-line bg-panel p-3 text-sm">
          <p className="whitespace-pre-wrap">
            {proposal.replacement_text || t('detail.inlineEditDelete')}
          </p>
          <div className="flex flex-wrap justify-end gap-2">
            <Button size="sm" variant="ghost" onClick={() => setProposal(undefined)}>
              {t('common.cancel')}
            </Button>
            <Button size="sm" disabled={disabled} onClick={() => apply(proposal)}>
              {t('detail.inlineEditApply')}
            </Button>
          </div>
        </div>
      )}
    </div>
  );
}
