import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useAnchoredPopover } from '#ui/geometry/useAnchoredPopover.ts';
import { EvidenceLines, type EvidenceLinesProps } from './EvidenceLines.tsx';
import './evidence.css';

interface EvidencePopoverProps extends Omit<EvidenceLinesProps, 'onLeave'> {
  /** Whether the popover must stay within the scrolling elements around it, and not only within the window. */
  constrainToContainer?: boolean;
}

/** Shows a button that opens a popover with the evidence of a statement. */
export function EvidencePopover({ constrainToContainer = true, ...lines }: EvidencePopoverProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const panelId = useId();
  const trigger = useRef<HTMLButtonElement>(null);
  const { anchorRef, panelRef } = useAnchoredPopover(open, 6, true, constrainToContainer);

  useEffect(() => {
    if (!open) return undefined;
    const closeOutside = ({ target }: PointerEvent) => {
      const popover = anchorRef.current!;
      if (popover.contains(target as Node)) return;
      if (popover.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
      setOpen(false);
    };
    document.addEventListener('pointerdown', closeOutside, true);
    return () => document.removeEventListener('pointerdown', closeOutside, true);
  }, [open, anchorRef]);

  if (lines.sources.length === 0) return null;
  const label = t('summary.viewEvidence', { n: lines.sources.length });

  function close(): void {
    setOpen(false);
    trigger.current!.focus({ preventScroll: true });
  }
  function closeByEscape(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || !open) return;
    event.stopPropagation();
    close();
  }
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- Escape closes it from wherever the focus is
    <div
      ref={anchorRef}
      className="vl-evidence"
      // Safari gives no focus to a clicked button, so this element gets it.
      tabIndex={-1}
      // While the popover is open, a dialog around it must not close on Escape.
      data-own-escape={open || undefined}
      onKeyDown={closeByEscape}
      // Close the popover, because it may cover the element that has the focus next.
      onBlur={({ currentTarget, relatedTarget }) => {
        if (relatedTarget && !currentTarget.contains(relatedTarget)) setOpen(false);
      }}
    >
      <IconButton
        ref={trigger}
        className="vl-evidence__trigger vl-reach"
        aria-label={label}
        aria-expanded={open}
        aria-controls={open ? panelId : undefined}
        onClick={() => setOpen(!open)}
      />
      {open && (
        <section ref={panelRef} id={panelId} aria-label={label} className="vl-evidence__panel">
          <p className="mb-3 text-xs font-medium text-muted">{label}</p>
          <EvidenceLines {...lines} onLeave={close} />
        </section>
      )}
    </div>
  );
}
