/*
 * Draws one download entry as a card whose action is a copy button, a link or plain text,
 * depending on which fields the entry sets.
 */
import { Link } from 'react-router';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { useTranslation } from '#texts/texts.ts';
import { useBriefFlag } from '#ui/toast/useBriefFlag.ts';
import type { DownloadEntry } from './downloadEntry.ts';

function CardAction({ entry: { cta, to, url, external, copy } }: { entry: DownloadEntry }) {
  const { t } = useTranslation();
  const [copied, showCopied] = useBriefFlag(2000);
  // Checked first, so an entry with `copy` never shows its link.
  if (copy) {
    return (
      <Button
        variant="secondary"
        size="sm"
        onClick={() => copyText(copy).then(showCopied, () => {})}
      >
        {copied ? t('download.cliCopied') : cta}
      </Button>
    );
  }
  if (!to && !url) return <span className="text-xs text-muted">{cta}</span>;
  // Asks for a new tab only for external `url` links; the router link, which is preferred when
  // `to` is set, doesn't take these attributes.
  const elsewhere = external ? { target: '_blank', rel: 'noreferrer' } : {};
  return (
    <Button size="sm" asChild>
      {to ? (
        <Link to={to}>{cta}</Link>
      ) : (
        <a href={url} {...elsewhere}>
          {cta}
        </a>
      )}
    </Button>
  );
}

export function DownloadCard({ entry }: { entry: DownloadEntry }) {
  const { icon: Icon, name, meta, hint, current } = entry;
  // False must become undefined, since the `data-current:` style matches the attribute's presence,
  // even with the value `false`.
  return (
    <li
      data-current={current || undefined}
      className="vl-card flex flex-wrap items-center gap-3 p-4 data-current:border-accent"
    >
      <Icon size={22} aria-hidden className="shrink-0 text-muted" />
      <div className="min-w-0 flex-1 basis-24 wrap-break-word">
        <h2 className="font-semibold">{name}</h2>
        {(meta ?? hint) && <p className="text-xs text-muted">{meta ?? hint}</p>}
      </div>
      <CardAction entry={entry} />
    </li>
  );
}
