/*
 * Shows the sources of an answer in a dialog, with a list to switch between them if there are
 * several. The parent owns whether the dialog is open, while the inner component owns which source
 * is selected. That inner component exists only while the dialog is open, so each opening starts
 * from the requested source. Choosing a tab changes the index, which replaces the view of the
 * source next to the list.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { Dialog } from '#ui/common/Dialog.tsx';
import { BookOpenTextIcon } from '#ui/icons/icons.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import { referenceSourceIcons } from './referenceSourceIcons.ts';
import { referenceTitle } from './referenceTitle.ts';
import { SourceContextView } from './SourceContextView.tsx';

interface ReferenceDialogProps {
  open: boolean;
  references: ProfileChatReference[];
  /** The index of the source that is shown first. */
  initialIndex?: number;
  /**
   * Called when the dialog asks to close, and also handed to the source view as its callback for
   * navigation.
   */
  onClose: () => void;
}

/** Shows the sources of an answer, each with the text around the cited part. */
export function ReferenceDialog({ open, onClose, ...shown }: ReferenceDialogProps) {
  // Only requests to close are passed on, as opening is up to the parent. The key joins the
  // initial index and the number of sources, such as "2 5", so a change of either while the dialog
  // is open resets the selection.
  return (
    <Dialog.Root open={open} onOpenChange={(isOpen) => !isOpen && onClose()}>
      {open && (
        <References
          key={`${shown.initialIndex} ${shown.references.length}`}
          {...{ onClose, ...shown }}
        />
      )}
    </Dialog.Root>
  );
}

function References({ references, initialIndex = 0, onClose }: Omit<ReferenceDialogProps, 'open'>) {
  const { t } = useTranslation();
  // An index without a source falls back to the first: 7 among three sources gives 0. The initial
  // value is read only on mounting, which is why the key above matters.
  const [index, setIndex] = useState(references[initialIndex] ? initialIndex : 0);
  // Undefined if the list is empty, in which case the dialog shows only its header. The view below
  // is keyed by the index, so it starts afresh for each source and keeps no state of the previous
  // one.
  const reference = references[index];
  // A single source needs no list, so the dialog is also narrower then.
  const several = references.length > 1;
  return (
    <Dialog.Content
      aria-describedby={undefined}
      className={cn(
        'h-[min(40rem,calc(100dvh-24px))]',
        several ? 'max-w-[52rem]' : 'max-w-[38rem]',
      )}
    >
      <Dialog.Header className="border-b border-line">
        <Dialog.Title className="flex items-center gap-2">
          <BookOpenTextIcon size={18} className="text-accent" />
          {t('chat.references', { n: references.length })}
        </Dialog.Title>
      </Dialog.Header>
      <div className="flex min-h-0 flex-1 flex-col sm:flex-row">
        {several && (
          <nav
            aria-label={t('chat.references', { n: references.length })}
            className="flex shrink-0 gap-1 overflow-auto border-line p-2 max-sm:border-b sm:w-60 sm:flex-col sm:border-r"
          >
            {references.map((each, place) => (
              <ReferenceTab
                key={place}
                reference={each}
                number={place + 1}
                current={place === index}
                onSelect={() => setIndex(place)}
              />
            ))}
          </nav>
        )}
        {reference && <SourceContextView key={index} reference={reference} onNavigate={onClose} />}
      </div>
    </Dialog.Content>
  );
}

interface ReferenceTabProps {
  reference: ProfileChatReference;
  /**
   * Counted from one, unlike the index that selects the source.
   */
  number: number;
  current: boolean;
  onSelect: () => void;
}

function ReferenceTab({ reference, number, current, onSelect }: ReferenceTabProps) {
  const { t } = useTranslation();
  // Every kind of source needs an entry in this table, because React can't render an undefined
  // component.
  const Icon = referenceSourceIcons[reference.source];
  const title = referenceTitle(reference);
  // Serves both as the small line under the title and as the first part of the accessible label,
  // so a screen reader hears the number before the title.
  const name = t('chat.referenceNumber', { n: number });
  return (
    <button
      type="button"
      aria-label={t('common.labelled', { label: name, value: title })}
      aria-current={current || undefined}
      className={cn(
        'flex shrink-0 items-start gap-2.5 rounded-md px-2.5 py-2 text-start transition-colors max-sm:max-w-52',
        current ? 'bg-accent-soft' : 'hover:bg-surface',
      )}
      onClick={onSelect}
    >
      <Icon size={16} className="mt-0.5 shrink-0 text-muted" />
      <span className="min-w-0">
        <span className="line-clamp-2 font-medium wrap-anywhere max-sm:line-clamp-1">{title}</span>
        <span className="text-xs text-muted">{name}</span>
      </span>
    </button>
  );
}
