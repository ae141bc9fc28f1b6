import { type FormEvent, type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { useTranslation } from '#texts/texts.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { Button } from '#ui/base/Button.tsx';
import { sectionTitleText } from '../../card/sectionTitleText.ts';
import './form.css';
import { TemplateField } from './TemplateField.tsx';
import { type TemplateFormOptions, useTemplateForm } from './useTemplateForm.ts';

export interface SummaryTemplateEditorProps extends TemplateFormOptions {
  /** The section to read, which stays hidden beside the form. */
  readView: ReactNode;
}

/** Everything that can be changed in a section, in a form made from what the section consists of. */
export function SummaryTemplateEditor({ readView, ...options }: SummaryTemplateEditorProps) {
  const { t } = useTranslation();
  const { section } = options;
  const { fields, change, state, finish, cancel, loadLatest } = useTemplateForm(options);
  const header = useRef<HTMLDivElement>(null);
  const form = useRef<HTMLFormElement>(null);
  useEffect(() => {
    header.current?.scrollIntoView({ block: 'nearest' });
    form.current?.focus({ preventScroll: true });
    const section = form.current?.closest('[data-section-id]');
    return () => {
      // The keyboard goes on from where the form was opened.
      if (document.activeElement === document.body)
        section?.querySelector<HTMLElement>('.vl-final-summary-section-edit')?.focus();
    };
  }, []);

  function submit(event: FormEvent) {
    event.preventDefault();
    finish();
  }

  useNativeBackAction(true, finish);
  /** As in every other text of the summary. */
  function finishByEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.defaultPrevented || isComposing(event.nativeEvent)) return;
    event.preventDefault();
    finish();
  }

  const [title, ...others] = fields;
  const isSaving = state === 'saving';
  const isLocked = state !== 'open';
  const name = { title: sectionTitleText(section, t) };
  return (
    <>
      <div
        className="vl-final-summary-shell vl-u2-summary-module-editor"
        data-summary-kind={section.kind}
        data-vl-export-hide=""
      >
        {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- Escape ends it from every field */}
        <form
          ref={form}
          tabIndex={-1}
          noValidate
          aria-label={t('ui2.summaryTemplateEditing.editSection', name)}
          className="vl-template-form"
          onSubmit={submit}
          onKeyDown={finishByEscape}
        >
          <div ref={header} className="vl-template-form__header">
            <fieldset disabled={isLocked}>
              <TemplateField field={title!} onChange={change} />
            </fieldset>
            <div className="vl-template-form__actions" data-vl-export-hide="">
              <Button variant="secondary" disabled={isSaving} onClick={cancel}>
                {t('common.cancel')}
              </Button>
              {state === 'conflict' ? (
                <Button onClick={loadLatest}>{t('ui2.summaryEdit.loadLatest')}</Button>
              ) : (
                <Button type="submit" loading={isSaving}>
                  {t('common.done')}
                </Button>
              )}
            </div>
          </div>
          <fieldset disabled={isLocked} className="vl-template-form__body">
            {others.map((field) => (
              <TemplateField key={field.key} field={field} onChange={change} />
            ))}
          </fieldset>
        </form>
      </div>
      <div hidden className="vl-final-summary-section-content">
        {readView}
      </div>
    </>
  );
}
