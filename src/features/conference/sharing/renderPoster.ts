import { hanFonts, pictureFonts } from '#i18n/hanFonts.ts';
import { createCanvas } from '#ui/image/pictures.ts';
import { rgbTokenText } from '#ui/palette/tokens.ts';
import { defaultBackground, renderConferenceQr } from './conferenceQr.ts';
import { contextOf, loadPosterImage, toPngBlob } from './posterCanvas.ts';
import { wrapCanvasText } from './wrapCanvasText.ts';

export interface ConferencePoster {
  /** Address that the QR code contains. */
  link: string;
  title: string;
  organizer: string;
  dates: string;
  location: string;
  /** Text below the QR code. */
  scanLabel: string;
}

export const posterInvitation = 'CONFERENCE / INVITATION';

export const posterTitleFont = (title: string): string => `${hanFonts(title).serif},serif`;

/** Size of the poster in layout units. The poster is drawn at twice this size. */
const width = 1600;
const height = 900;

interface Line {
  text: string;
  font: string;
  left: number;
  /** Baseline of the first line. */
  top: number;
  mostWidth?: number;
  mostLines?: number;
}

/** Fills the whole poster with the middle part of a picture. */
function drawBackground(context: CanvasRenderingContext2D, picture: HTMLImageElement): void {
  const { naturalWidth, naturalHeight } = picture;
  const scale = Math.max(width / naturalWidth, height / naturalHeight);
  const [shownWidth, shownHeight] = [width / scale, height / scale];
  const left = (naturalWidth - shownWidth) / 2;
  const top = (naturalHeight - shownHeight) / 2;
  context.drawImage(picture, left, top, shownWidth, shownHeight, 0, 0, width, height);
}

function drawText(context: CanvasRenderingContext2D, line: Line): void {
  const { text, font, left, top, mostWidth = Infinity, mostLines = 1 } = line;
  context.font = font;
  wrapCanvasText(context, text, mostWidth, mostLines).forEach((part, index) =>
    context.fillText(part, left, top + 98 * index),
  );
}

/** Draws the poster of a conference as a PNG. */
export async function renderConferencePoster(
  { link, title, organizer, dates, location, scanLabel }: ConferencePoster,
  background: string,
): Promise<Blob> {
  const sans = pictureFonts(title + organizer + location);
  // This text is in the user's language, so it may need another font than the texts of the conference.
  const ownSans = pictureFonts(scanLabel);
  await document.fonts.ready;
  const canvas = createCanvas(2 * width, 2 * height);
  const context = contextOf(canvas);
  context.scale(2, 2);
  const picture = await loadPosterImage(background);
  const code = await renderConferenceQr(link, background, 1024);

  drawBackground(context, picture);
  context.fillStyle = `rgb(${rgbTokenText('--vl-poster-shade')}, 0.44)`;
  context.fillRect(0, 0, width, height);

  const ink = rgbTokenText('--vl-poster-text');
  context.fillStyle = `rgb(${ink})`;
  const lines: Line[] = [
    {
      text: organizer || 'Vorlane',
      font: `600 28px ${sans}`,
      left: 72,
      top: 94,
      mostWidth: 1000,
    },
    { text: posterInvitation, font: `500 22px ${sans}`, left: 72, top: 174 },
    {
      text: title,
      font: `700 68px ${posterTitleFont(title)}`,
      left: 72,
      top: 316,
      mostWidth: 880,
      mostLines: 3,
    },
    { text: dates, font: `500 30px ${ownSans}`, left: 72, top: 756, mostWidth: 880 },
    { text: location, font: `400 26px ${sans}`, left: 72, top: 811, mostWidth: 880 },
  ];
  for (const line of lines) drawText(context, line);
  context.fillStyle = `rgb(${rgbTokenText('--vl-poster-accent')})`;
  context.fillRect(72, 684, 76, 6);

  context.fillStyle = '#ffffff';
  context.fillRect(1000, 250, 544, 576);
  context.drawImage(code, 1016, 266, 512, 512);
  context.fillStyle = '#000000';
  context.textAlign = 'center';
  const scan = { text: scanLabel, font: `500 28px ${ownSans}`, left: 1272, top: 804 };
  drawText(context, { ...scan, mostWidth: 512 });
  context.fillStyle = `rgb(${ink}, 0.8)`;
  context.textAlign = 'right';
  drawText(context, {
    text: 'Powered by Vorlane',
    font: `500 22px ${sans}`,
    left: 1528,
    top: 850,
  });
  return toPngBlob(canvas);
}

/**
 * Draws the poster, with the default background if the wanted background fails. Returns the background that was used.
 */
export async function renderPosterWithFallback(
  poster: ConferencePoster,
  background = defaultBackground,
): Promise<{ png: Blob; background: string }> {
  try {
    return { png: await renderConferencePoster(poster, background), background };
  } catch (failure) {
    if (background === defaultBackground) throw failure;
    const png = await renderConferencePoster(poster, defaultBackground);
    return { png, background: defaultBackground };
  }
}
