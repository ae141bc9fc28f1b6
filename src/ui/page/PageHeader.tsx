import type { MouseEvent, ReactNode } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';

export interface Crumb {
  label: string;
  to: string;
  onClick?: (event: MouseEvent) => void;
}

interface PageHeaderProps {
  title?: ReactNode;
  /** The title as plain text for the tooltip. Needed if `title` isn't a string. */
  titleText?: string;
  /** Replaces the title and its heading element. */
  titleSlot?: ReactNode;
  description?: ReactNode;
  actions?: ReactNode;
  /** Shown before the title, usually a back button. On phones, the breadcrumb replaces this element. */
  leading?: ReactNode;
  /** Shown after the title on the same line. */
  after?: ReactNode;
  breadcrumb?: readonly Crumb[];
  crumbsLabel?: string;
  /** Shows a larger title, which may have several lines. */
  hero?: boolean;
  className?: string;
}

export function PageHeader({
  title,
  titleText = typeof title === 'string' ? title : undefined,
  titleSlot,
  description,
  actions,
  leading,
  after,
  breadcrumb = [],
  crumbsLabel,
  hero = false,
  className,
}: PageHeaderProps) {
  const { t } = useTranslation();
  const tabletOrWider = useTabletOrWider();
  const hasCrumbs = breadcrumb.length > 0;
  return (
    <header
      className={cn('vl-u2-page-header', className)}
      data-hero={hero || undefined}
      data-crumbs={hasCrumbs ? '' : undefined}
    >
      {leading && (tabletOrWider || !hasCrumbs) && (
        <span className="vl-u2-page-header__leading [&>.vl-button]:-mx-[9px]">{leading}</span>
      )}
      <div className="vl-u2-page-header__text">
        <div className="vl-u2-page-header__line">
          {hasCrumbs && (
            <nav
              className="vl-u2-page-header__crumbs"
              aria-label={crumbsLabel ?? t('common.breadcrumb')}
            >
              {breadcrumb.map(({ label, to, onClick }) => (
                <span key={to}>
                  <Link className="vl-u2-page-header__crumb" to={to} onClick={onClick}>
                    {label}
                  </Link>
                  <ChevronRightIcon size={13} />
                </span>
              ))}
            </nav>
          )}
          {titleSlot ?? (
            <h1 className="vl-u2-page-header__title" data-tooltip={titleText}>
              {title}
            </h1>
          )}
          {after}
        </div>
        {description && <p className="vl-u2-page-header__description text-muted">{description}</p>}
      </div>
      {actions && <div className="vl-u2-page-header__actions">{actions}</div>}
    </header>
  );
}
