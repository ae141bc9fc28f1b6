/*
 * Places an editor for a description next to a preview of the same text. The parent owns the text,
 * `useDescriptionModel` supplies its parts and the functions that change them, and this component
 * keeps only the chosen view and the open guest. Both views share one Markdown area, which holds
 * the body in the form view and the whole text in the source view. The open key goes to the guest
 * list and to the preview, so that both follow the same guest.
 */
import './description.css';
import { useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { PencilIcon, PlusIcon } from '#ui/icons/icons.ts';
import { DescriptionPreview } from './DescriptionPreview.tsx';
import { GuestListEditor } from './GuestListEditor.tsx';
import { MarkdownArea } from './MarkdownArea.tsx';
import { sectionStarters, withSection } from './sectionStarters.ts';
import { useDescriptionModel } from './useDescriptionModel.ts';

interface DescriptionMarkdownEditorProps {
  /**
   * The whole text, including the front matter. This component keeps no copy, so the parent must
   * pass back what `onChange` receives.
   */
  value: string;
  onChange: (description: string) => void;
}

/** Edits a description beside its preview, either in a form or as Markdown source. */
export function DescriptionMarkdownEditor({ value, onChange }: DescriptionMarkdownEditorProps) {
  const { t } = useTranslation();
  const editId = useId();
  // `keys` must have the same order and length as `guests`, because the preview's keys are
  // filtered by the name at the same index.
  const { read, keys, changeGuest, changeBody, changeSource, changeAvatar } = useDescriptionModel(
    value,
    onChange,
  );
  const { editable, guests, label, body } = read;
  // Typing in the source view sets this too. Suppose that the form can't edit a text and typing
  // repairs it: without this, the area would switch from the whole text to the body in the middle
  // of the typing.
  const [wantsSource, setWantsSource] = useState(false);
  // A text that the form can't edit is shown as source, whatever the user has chosen.
  const isSource = wantsSource || !editable;
  /** The key of the guest whose card is open. */
  const [openKey, setOpenKey] = useState<string>();

  return (
    <PersonToneProvider names={guests.map(({ name }) => name)}>
      <div className="vl-description">
        <section aria-labelledby={editId}>
          <div className="vl-description__title">
            <PencilIcon size={14} />
            <h3 id={editId}>{t('conference.editor.edit')}</h3>
            <Button
              variant="ghost"
              size="sm"
              aria-pressed={isSource}
              disabled={!editable}
              onClick={() => {
                // The button is disabled unless the text is editable, so `isSource` equals
                // `wantsSource` here and this reverses the choice.
                setWantsSource(!isSource);
                // The form view then comes back with all cards closed.
                setOpenKey(undefined);
              }}
            >
              {t(isSource ? 'conference.editor.form' : 'conference.editor.source')}
            </Button>
          </div>
          {!editable && (
            <output className="rounded-md bg-surface px-3 py-2 text-sm">
              {t('conference.editor.sourceHint')}
            </output>
          )}
          {/* The list is hidden but stays mounted, so that a photo that is still being uploaded is added to its guest. */}
          <div hidden={isSource} className="contents">
            <GuestListEditor
              guests={guests}
              label={label}
              keys={keys}
              onEdit={changeGuest}
              onAvatar={changeAvatar}
              openKey={openKey}
              onSelect={setOpenKey}
            />
            <div className="flex flex-wrap items-center gap-x-3 gap-y-2 pt-3">
              <h4 className="font-semibold">{t('conference.editor.body')}</h4>
              <fieldset
                aria-label={t('conference.editor.addSection')}
                className="flex flex-wrap gap-1"
              >
                {sectionStarters.map((starter) => (
                  <Button
                    key={starter}
                    variant="ghost"
                    size="sm"
                    onClick={() => changeBody(withSection(body, starter))}
                  >
                    <PlusIcon size={13} />
                    {t(`conference.editor.section.${starter}`)}
                  </Button>
                ))}
              </fieldset>
            </div>
          </div>
          <MarkdownArea
            label={`${t('conference.manage.descriptionMarkdown')} · ${t(
              isSource ? 'conference.editor.source' : 'conference.editor.body',
            )}`}
            value={isSource ? value : body}
            onChange={(text) => {
              // In the form view the area holds only the body. Treated as source, it would stand
              // for the whole description, without its guests.
              if (!isSource) return changeBody(text);
              // Stay in the source view while the user is typing, even if the form could now show the text.
              setWantsSource(true);
              changeSource(text);
            }}
          />
        </section>
        <DescriptionPreview
          description={value}
          shownKeys={keys.filter((_, index) => guests[index]!.name.trim())}
          openKey={isSource ? undefined : openKey}
        />
      </div>
    </PersonToneProvider>
  );
}
