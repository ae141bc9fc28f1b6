/*
 * Previews a write to a file, either as the whole new content or as pairs of text before and after
 * each edit. The tool name decides between the two, and the arguments tell whether an existing
 * file is replaced. A single `expanded` state lifts both limits at once: the number of lines in
 * each block and the number of edits in the list.
 */
import { useId, useState } from 'react';
import { asText } from '#base/asText.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { DetailsToggle } from './DetailsToggle.tsx';
import { type FileEdit, fileEdits } from './fileEdits.ts';

/** The number of lines that are shown of a longer text until the user expands it. */
const shownLines = 12;

/**
 * Twelve lines still count as short and thirteen as long. A final line break counts as one more
 * line, because `split` returns an empty last part.
 */
const isLongText = (text: string): boolean => text.split('\n').length > shownLines;

const tones = {
  plain: 'border-line bg-surface',
  added: 'border-success/35 bg-success/8',
  removed: 'border-danger/35 bg-danger/8',
};

interface TextBlockProps {
  label: string;
  text: string;
  tone: keyof typeof tones;
  inFull: boolean;
}

/** Shows a part of a file, before or after the proposed change. */
function TextBlock({ label, text, tone, inFull }: TextBlockProps) {
  // A text of 30 lines is cut to its first 12, followed by a line with “…”. The cut uses the same
  // limit as `isLongText`, so a text is never marked as cut when nothing is missing.
  const shown =
    inFull || !isLongText(text) ? text : `${text.split('\n').slice(0, shownLines).join('\n')}\n…`;
  return (
    <figure className={cn('overflow-hidden rounded-md border', tones[tone])}>
      <figcaption className="px-3 pt-2 text-xs text-muted">{label}</figcaption>
      <pre className="max-h-80 overflow-auto px-3 pt-1 pb-2.5 font-mono text-xs leading-5 whitespace-pre-wrap wrap-anywhere">
        {shown || ' '}
      </pre>
    </figure>
  );
}

/**
 * The number of edits that are listed until the user expands the preview.
 */
const shownEdits = 3;

/** Shows the content or the edits that the assistant wants to write to a file of a project. */
export function LocalWritePreview({ proposal }: { proposal: ProfileChatToolProposal }) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState(false);
  const id = useId();
  const { arguments: values, server, tool, status } = proposal;
  const inCloud = server === 'cloud';
  // Matches by the ending, so a prefix in the tool name doesn't matter. Every other tool is
  // treated as one that makes edits.
  const isWholeFile = tool.endsWith('_write_file');
  const path = asText(values.path);
  const content = asText(values.content);
  const edits = isWholeFile ? [] : fileEdits(values);
  // The version or the hash names the state of the file that the write is based on, so a value
  // here means that a file is overwritten. Without one, the preview presents the file as new.
  // Which argument counts depends on the server.
  const replaces = Boolean(asText(inCloud ? values.base_version_id : values.expected_sha256));
  // With 5 edits, 2 are hidden and the list ends after the third. With 2 edits, `Math.max` turns
  // -1 into 0, so that `slice` below still shows both.
  const hidden = expanded ? 0 : Math.max(0, edits.length - shownEdits);
  // Collects the texts of all edits, including hidden ones, to decide whether the toggle is
  // needed. One long text is enough, even if there are only one or two edits.
  const texts = [content, ...edits.flatMap(({ before, after }) => [before, after])];

  const kind = (() => {
    if (!isWholeFile) return t('proposalPreview.localWrite.edits', { count: edits.length });
    return t(`proposalPreview.localWrite.${replaces ? 'overwrite' : 'created'}`);
  })();
  return (
    <>
      <p className="flex items-baseline gap-3 text-xs text-muted">
        <span className="min-w-0 truncate font-mono text-ink" data-tooltip={path}>
          {path}
        </span>
        <span className="shrink-0">{kind}</span>
      </p>
      <div id={id} className="flex flex-col gap-2">
        {isWholeFile && (
          <TextBlock
            label={t(`proposalPreview.localWrite.${replaces ? 'after' : 'created'}`)}
            text={content}
            tone={replaces ? 'plain' : 'added'}
            inFull={expanded}
          />
        )}
        {edits.slice(0, edits.length - hidden).map((edit, index) => (
          <EditBlocks key={index} edit={edit} inFull={expanded} />
        ))}
        {hidden > 0 && (
          <p className="text-xs text-muted">
            {t('proposalPreview.localWrite.more', { count: hidden })}
          </p>
        )}
      </div>
      {(edits.length > shownEdits || texts.some(isLongText)) && (
        <DetailsToggle expanded={expanded} controls={id} onToggle={() => setExpanded(!expanded)}>
          {t(expanded ? 'proposalPreview.less' : 'proposalPreview.more')}
        </DetailsToggle>
      )}
      {status === 'pending' && (
        <p className="text-xs text-muted">
          {t(`proposalPreview.localWrite.${inCloud ? 'cloudNote' : 'note'}`)}
        </p>
      )}
    </>
  );
}

function EditBlocks({ edit, inFull }: { edit: FileEdit; inFull: boolean }) {
  const { t } = useTranslation();
  const { before, after, everywhere } = edit;
  // Marks an edit that applies to every occurrence of the text. Only the label of the removed text
  // carries the mark.
  const scope = everywhere ? ` · ${t('proposalPreview.localWrite.all')}` : '';
  return (
    <div className="flex flex-col gap-1">
      <TextBlock
        label={t('proposalPreview.localWrite.before') + scope}
        text={before}
        tone="removed"
        inFull={inFull}
      />
      <TextBlock
        label={t('proposalPreview.localWrite.after')}
        text={after}
        tone="added"
        inFull={inFull}
      />
    </div>
  );
}
