import { type KeyboardEvent, type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { holdDocument } from '#ui/saving/documentTurns.ts';
import { sectionTitleText } from '../../card/sectionTitleText.ts';
import { KindIcon } from '../../card/SummarySectionShell.tsx';
import './form.css';
import { TemplateField } from './TemplateField.tsx';
import { type TemplateFormOptions, useTemplateForm } from './useTemplateForm.ts';

export interface SummaryTemplateEditorProps extends TemplateFormOptions {
  /** The section as the user reads it. Hidden while the form is open. Not needed if the page shows it elsewhere. */
  readView: ReactNode;
}

/**
 * Shows a form with everything that the user can change in a section. The fields are generated from the section's data
 * type. While the form is being saved, it is hidden but stays mounted, so that nothing is lost if saving fails.
 */
export function SummaryTemplateEditor({ readView, ...options }: SummaryTemplateEditorProps) {
  const { t } = useTranslation();
  const { section } = options;
  const { document_id: documentId } = options.document;
  const { fields, change, state, finish, cancel, loadLatest } = useTemplateForm(options);
  const isHidden = state === 'saving';
  const isConflict = state === 'conflict';
  const title = useRef<HTMLFieldSetElement>(null);
  function focusForm(): void {
    title.current?.scrollIntoView({ block: 'nearest' });
    title.current?.closest('form')?.focus({ preventScroll: true });
  }
  useEffect(focusForm, []);
  const finishNow = useEffectEvent(async () => {
    const isSaved = await finish(false);
    // Only the user can resolve a conflict, and the form may be far from what they have just pressed.
    if (!isSaved && isConflict) focusForm();
    return isSaved;
  });
  useEffect(() => holdDocument(documentId, () => finishNow()), [documentId]);
  useEffect(() => {
    if (isHidden) return undefined;
    const section = title.current?.closest('[data-section-id]');
    return () => {
      // Return the focus to the button that opened the form.
      if (document.activeElement === document.body)
        section?.querySelector<HTMLElement>('.vl-final-summary-section-edit')?.focus();
    };
  }, [isHidden]);

  /** Submits the form, unless a value is invalid. */
  const submit = () => title.current?.closest('form')?.requestSubmit();
  useNativeBackAction(!isHidden, submit);
  /** Escape saves, as in all other editors of a summary. */
  function finishByEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.defaultPrevented) return;
    event.preventDefault();
    submit();
  }

  if (isHidden) return null;
  const [first, ...others] = fields;
  const name = { title: sectionTitleText(section, t) };
  return (
    <>
      <div
        className="vl-final-summary-shell vl-u2-summary-module-editor"
        data-summary-kind={section.kind}
        data-vl-export-hide=""
      >
        <Form
          tabIndex={-1}
          aria-label={t('ui2.summaryTemplateEditing.editSection', name)}
          className="vl-template-form"
          onSubmit={(button) => finish(button !== null)}
          onKeyDown={finishByEscape}
        >
          <div className="vl-template-form__header">
            <div className="vl-template-form__heading">
              <span aria-hidden className="vl-final-summary-section-icon">
                <KindIcon kind={section.kind} />
              </span>
              <fieldset ref={title} disabled={isConflict}>
                <TemplateField
                  field={first!}
                  onChange={change}
                  // A section without a title is shown under the name of its kind.
                  placeholder={sectionTitleText({ ...section, title: '' }, t)}
                />
              </fieldset>
            </div>
            <div className="vl-template-form__actions" data-vl-export-hide="">
              <Button variant="secondary" onClick={cancel}>
                {t('common.cancel')}
              </Button>
              {isConflict ? (
                <Button onClick={loadLatest}>{t('ui2.summaryEdit.loadLatest')}</Button>
              ) : (
                <Button type="submit">{t('common.done')}</Button>
              )}
            </div>
          </div>
          <fieldset disabled={isConflict} className="vl-template-form__body">
            {others.map((field) => (
              <TemplateField key={field.key} field={field} onChange={change} />
            ))}
          </fieldset>
        </Form>
      </div>
      <div hidden className="vl-final-summary-section-content">
        {readView}
      </div>
    </>
  );
}
