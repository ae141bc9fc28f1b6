import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { formatList } from '#i18n/formatList.ts';
import { SuggestionEvidenceQuotes } from '#features/summary/evidence/SuggestionEvidenceQuotes.tsx';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import {
  AudioLinesIcon,
  CalendarDaysIcon,
  CheckIcon,
  type IconComponent,
  ListTodoIcon,
  MergeIcon,
  PlusIcon,
  TargetIcon,
  TypeIcon,
  UserIcon,
  UserRoundPlusIcon,
  UsersIcon,
  XIcon,
} from '#ui/icons/icons.ts';
import type { Suggestion, SuggestionKind } from './suggestion.ts';
import { type OccurrencePlace, SuggestionEvidence } from './SuggestionEvidence.tsx';
import {
  acceptLabel,
  descriptionOf,
  factsOf,
  isPersonCreate,
  isVoiceCreate,
  suggestedRole,
  suggestionTitle,
} from './suggestionWords.ts';

const icons: Record<SuggestionKind, IconComponent> = {
  profile_relation: UserIcon,
  profile_relation_edge: UsersIcon,
  user_hotword: TypeIcon,
  user_todo: ListTodoIcon,
  schedule_event: CalendarDaysIcon,
  voiceprint: AudioLinesIcon,
  profile_goal: TargetIcon,
};

interface SuggestionRowProps extends OccurrencePlace {
  suggestion: Suggestion;
  busy: boolean;
  /** Whether to show the suggestion in one line. */
  compact: boolean;
  /** The name of the person or voice into which the suggestion would be merged. */
  mergeTarget?: string;
  /** Whether the new person also gets the voiceprint that the service has found for them. */
  linksVoice: boolean;
  onLinkVoice: (links: boolean) => void;
  onAccept: () => void;
  onDismiss: () => void;
}

function AcceptIcon({ suggestion, compact }: Pick<SuggestionRowProps, 'suggestion' | 'compact'>) {
  if (isPersonCreate(suggestion) || isVoiceCreate(suggestion))
    return <UserRoundPlusIcon size={15} />;
  return compact && suggestion.action === 'create' ? (
    <PlusIcon size={15} />
  ) : (
    <CheckIcon size={15} />
  );
}

function Title({ suggestion }: { suggestion: Suggestion }) {
  const { t } = useTranslation();
  const title = suggestionTitle(suggestion, t);
  if (isPersonCreate(suggestion)) return t('suggestions.personLead', { name: title });
  if (!suggestion.relation) return title;
  const role = suggestedRole(suggestion, t);
  return (
    <>
      {t('suggestions.detectedPrefix')} <strong>{title}</strong>{' '}
      {role
        ? t('suggestions.detectedSuffix', { role })
        : t('suggestions.detectedSuffixUnknownRole')}
    </>
  );
}

const Note = ({ children }: { children: ReactNode }) => (
  <p className="text-[0.8125rem] text-muted">{children}</p>
);

/** Shows a suggestion with its evidence, and buttons to accept or dismiss it. */
export function SuggestionRow({
  suggestion,
  busy,
  compact,
  mergeTarget = suggestion.voiceprint?.merge_target_display_name,
  linksVoice,
  onLinkVoice,
  onAccept,
  onDismiss,
  resolveVoiceprintStartMs,
}: SuggestionRowProps) {
  const { t } = useTranslation();
  const { relation, kind, action } = suggestion;
  const isMerge = action === 'merge_into_resource';
  const isPerson = isPersonCreate(suggestion);
  const isProminent = compact && (isPerson || isVoiceCreate(suggestion));
  const reason = suggestion.resolution_reason ?? 'unknown';
  const role = suggestedRole(suggestion, t);
  const description = descriptionOf(suggestion);
  const about = factsOf(suggestion, compact, t);
  const Icon = isMerge ? MergeIcon : icons[kind];
  const accept = acceptLabel(suggestion, t);
  const refuse = t(isPerson ? 'suggestions.doNotAdd' : 'suggestions.dismiss');

  return (
    <li className="vl-suggestion" data-compact={compact || undefined} aria-busy={busy || undefined}>
      <span className="vl-suggestion__icon" aria-hidden>
        <Icon size={17} />
      </span>
      <div className="vl-suggestion__text">
        <p className={cn('text-sm font-medium wrap-anywhere', compact && 'line-clamp-2')}>
          <Title suggestion={suggestion} />
        </p>
        {isPerson && role && <Note>{t('suggestions.suggestedRelation', { role })}</Note>}
        {isMerge && (
          <Note>
            {mergeTarget
              ? t('suggestions.mergeInto', {
                  name: mergeTarget,
                  reason: t(`suggestions.mergeReasonShort.${reason}`),
                })
              : t(`suggestions.mergeReason.${reason}`)}
          </Note>
        )}
        {!compact && relation && relation.aliases.length > 0 && (
          <Note>{t('suggestions.aliases', { names: formatList(relation.aliases) })}</Note>
        )}
        {!compact && description && !isPerson && (
          <p className="line-clamp-2 text-[0.8125rem] text-muted">{description}</p>
        )}
        {!compact && (
          <SuggestionEvidenceQuotes evidence={suggestion.evidence} limit={1} showLinks={false} />
        )}
        {action === 'create' && relation?.source_voiceprint_feature_id && (
          <Checkbox checked={linksVoice} disabled={busy} onChange={onLinkVoice}>
            {t('suggestions.linkSourceVoiceprint')}
          </Checkbox>
        )}
        {about.length > 0 && (
          <p className="flex flex-wrap gap-x-3 text-xs text-faint">
            {about.map((fact) => (
              <span key={fact}>{fact}</span>
            ))}
          </p>
        )}
      </div>
      <div className="vl-suggestion__answers">
        <SuggestionEvidence
          suggestion={suggestion}
          resolveVoiceprintStartMs={resolveVoiceprintStartMs}
        />
        <Button
          size="sm"
          variant={compact ? 'ghost' : 'secondary'}
          tooltip={accept}
          loading={busy}
          onClick={onAccept}
        >
          <AcceptIcon suggestion={suggestion} compact={compact} />
          {accept}
        </Button>
        {isProminent ? (
          <Button size="sm" variant="ghost" disabled={busy} onClick={onDismiss}>
            <XIcon size={15} />
            {isPerson ? refuse : t('suggestions.voiceprint.dismissCreate')}
          </Button>
        ) : (
          <IconButton
            aria-label={refuse}
            disabled={busy}
            className="vl-suggestion__dismiss"
            onClick={onDismiss}
          >
            <XIcon size={16} />
          </IconButton>
        )}
      </div>
    </li>
  );
}
