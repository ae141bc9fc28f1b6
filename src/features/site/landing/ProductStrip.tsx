/*
 * Renders a titled row of cards, one for each entry of `products`, that open the product's site in
 * a new tab. `ProductMark` draws the picture of each card.
 */
import { useTranslation } from '#i18n/texts.ts';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { QuendrelCube } from '#ui/brand/QuendrelCube.tsx';
import { GraduationCapIcon } from '#ui/icons/icons.ts';
import { type Product, products, productUrl } from './products.ts';

/**
 * A product without a `mark` gets the graduation cap instead. The box has a fixed size, so the
 * names line up either way. It is hidden from screen readers because the name follows as text.
 */
const ProductMark = ({ product: { mark } }: { product: Product }) => (
  <span aria-hidden className="grid size-[30px] shrink-0 place-items-center text-accent">
    {mark ? (
      <img src={mark} alt="" width={30} height={30} />
    ) : (
      <GraduationCapIcon size={17} strokeWidth={1.75} />
    )}
  </span>
);

/** Links to all products of the company. */
export function ProductStrip() {
  const { t } = useTranslation();
  // One product id is shown as `BrandWord`, the others by their plain name. The arrow is hidden
  // from screen readers, so it doesn't become part of the link's name.
  return (
    <section aria-label={t('products.title')} className="grid gap-4">
      <p className="flex items-center gap-3 text-muted">
        {t('products.title')}
        <QuendrelCube className="size-8" />
      </p>
      <div className="grid gap-3 sm:grid-cols-3">
        {products.map((product) => (
          <a
            key={product.id}
            href={productUrl(product)}
            target="_blank"
            rel="noreferrer"
            className="vl-card flex items-center gap-3 p-4 transition-colors hover:border-line-strong"
          >
            <ProductMark product={product} />
            <span className="min-w-0">
              <span className="flex items-center gap-1 font-semibold">
                {product.id === 'vorlane' ? <BrandWord /> : product.name}
                <span aria-hidden className="text-faint">
                  ↗
                </span>
              </span>
              <span className="block text-xs text-muted">{t(product.blurbKey)}</span>
            </span>
          </a>
        ))}
      </div>
    </section>
  );
}
