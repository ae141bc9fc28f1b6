import { type FormEvent, type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { equals, fromJson } from '#schema/runtime.ts';
import { useTranslation } from '#texts/texts.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { Button } from '#ui/base/Button.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { sectionTitleText } from '../../card/sectionTitleText.ts';
import { holdDocument } from '../../documents/documentTurns.ts';
import type { SummaryDocument, SummarySection } from '../../model/records.ts';
import { createTemplateSaver, type SaveTemplate } from '../templateSaver.ts';
import './form.css';
import { setTemplateFieldValue } from './setTemplateFieldValue.ts';
import { TemplateField } from './TemplateField.tsx';
import { type TemplateFormField, templateFormFields } from './templateFields.ts';
import { templateToJson } from './templateToJson.ts';

export interface SummaryTemplateEditorProps {
  document: SummaryDocument;
  section: SummarySection;
  /** Of a translation; empty for the document in its own language. */
  language: string;
  /** The section to read, which stays hidden beside the form. */
  readView: ReactNode;
  onClose: (saved: boolean) => Promise<void>;
  saveTemplate?: SaveTemplate;
}

/** Everything that can be changed in a section, in a form made from what the section consists of. */
export function SummaryTemplateEditor({
  document,
  section,
  language,
  readView,
  onClose,
  saveTemplate,
}: SummaryTemplateEditorProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const [opened] = useState(() => ({
    template: fromJson(SummarizeTemplateSchema, section.template_json, lenientReadOptions),
    save: createTemplateSaver({
      document,
      section,
      language,
      project: (_, value) => JSON.parse(value) as Record<string, unknown>,
      save: saveTemplate,
    }),
    once: singleFlight((work: () => Promise<boolean>) => work()),
  }));
  const [template, setTemplate] = useState(opened.template);
  const [state, setState] = useState<'open' | 'saving' | 'conflict'>('open');
  const header = useRef<HTMLDivElement>(null);
  const form = useRef<HTMLFormElement>(null);
  useEffect(() => {
    header.current?.scrollIntoView({ block: 'nearest' });
    form.current?.focus({ preventScroll: true });
  }, []);

  async function save(): Promise<boolean> {
    if (equals(SummarizeTemplateSchema, template, opened.template)) {
      await close(false);
      return true;
    }
    setState('saving');
    const outcome = await opened
      .save(JSON.stringify(templateToJson(template)))
      .catch(() => 'error' as const);
    setState(outcome === 'conflict' ? 'conflict' : 'open');
    if (outcome !== 'saved') {
      const isConflict = outcome === 'conflict';
      showToast(t(isConflict ? 'ui2.summaryEdit.conflict' : 'common.saveFailed'), 'error');
      return false;
    }
    await close(true);
    showToast(t('common.saved'), 'success');
    return true;
  }
  const finish = async () => state !== 'conflict' && opened.once(save);

  const finishNow = useEffectEvent(finish);
  useEffect(() => holdDocument(document.document_id, () => finishNow()), [document.document_id]);

  async function close(saved: boolean): Promise<void> {
    try {
      await onClose(saved);
    } catch {
      showToast(t('common.saveFailed'), 'error');
    }
  }
  function submit(event: FormEvent) {
    event.preventDefault();
    void finish();
  }
  const change = (field: TemplateFormField, value: string) =>
    setTemplate((current) => setTemplateFieldValue(current, field, value));

  const [title, ...fields] = templateFormFields(template);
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
        <form
          ref={form}
          tabIndex={-1}
          noValidate
          aria-label={t('ui2.summaryTemplateEditing.editSection', name)}
          className="vl-template-form"
          onSubmit={submit}
        >
          <div ref={header} className="vl-template-form__header">
            <fieldset disabled={isLocked}>
              <TemplateField field={title!} onChange={change} />
            </fieldset>
            <div className="vl-template-form__actions" data-vl-export-hide="">
              <Button variant="secondary" disabled={isSaving} onClick={() => void close(false)}>
                {t('common.cancel')}
              </Button>
              {state === 'conflict' ? (
                <Button onClick={() => void close(true)}>{t('ui2.summaryEdit.loadLatest')}</Button>
              ) : (
                <Button type="submit" loading={isSaving}>
                  {t('common.done')}
                </Button>
              )}
            </div>
          </div>
          <fieldset disabled={isLocked} className="vl-template-form__body">
            {fields.map((field) => (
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
