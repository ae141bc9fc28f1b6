/** Size of the mixed picture, in pixels. */
export const programSize = { width: 1280, height: 720 };

export interface Size {
  width: number;
  height: number;
}

export interface Rectangle extends Size {
  x: number;
  y: number;
}

/** The current frame of a source. */
export interface Picture extends Size {
  image: CanvasImageSource;
}

/** Measured delay of the mixed sound. The picture is delayed by the same time, so that lips and words match. */
export const soundBehindMs = 120;

/** The place of a source in the mixed picture. */
export interface PicturePlace {
  id: string;
  place: Rectangle;
  /** Whether the picture fills the place and loses its edges. */
  isCropped?: boolean;
  /** Width of the border in pixels. The border has the colour of the background. */
  border?: number;
}

/** The places of the sources. Later places cover earlier ones. */
export type PictureLayout = readonly PicturePlace[];

/** Returns the area that a picture covers if the whole picture is shown in the middle of a place. */
export function fitInto(frame: Rectangle, { width, height }: Size): Rectangle {
  const scale = Math.min(frame.width / width, frame.height / height);
  const fitted = { width: width * scale, height: height * scale };
  return {
    x: frame.x + (frame.width - fitted.width) / 2,
    y: frame.y + (frame.height - fitted.height) / 2,
    ...fitted,
  };
}

/** Returns the visible part of a picture that fills a place of another shape. */
export function cropFor(frame: Size, { width, height }: Size): Rectangle {
  const shape = frame.width / frame.height;
  const seen =
    width / height > shape ? { width: height * shape, height } : { width, height: width / shape };
  return { x: (width - seen.width) / 2, y: (height - seen.height) / 2, ...seen };
}

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

function paintOne(
  context: Context,
  { place, isCropped, border = 0 }: PicturePlace,
  picture: Picture,
): void {
  const { x, y, width, height } = place;
  if (border > 0) context.fillRect(x - border, y - border, width + 2 * border, height + 2 * border);
  const seen = isCropped ? cropFor(place, picture) : { x: 0, y: 0, ...picture };
  const shown = isCropped ? place : fitInto(place, picture);
  context.drawImage(
    picture.image,
    ...([seen.x, seen.y, seen.width, seen.height] as const),
    ...([shown.x, shown.y, shown.width, shown.height] as const),
  );
}

/** Returns the first layout whose pictures all exist. */
export const chooseLayout = (
  layouts: readonly PictureLayout[],
  exists: (id: string) => boolean,
): PictureLayout | undefined => layouts.find((pictures) => pictures.every(({ id }) => exists(id)));

/** Paints a crossed-out camera, which is shown when there is no picture. */
function drawCameraOff(context: Context, background: string): void {
  const { width, height } = programSize;
  const stroke = (colour: string, lineWidth: number, ...points: [x: number, y: number][]) => {
    context.beginPath();
    for (const [x, y] of points) context.lineTo(x, y);
    Object.assign(context, { strokeStyle: colour, lineWidth });
    context.stroke();
  };
  const grey = 'rgb(150 150 150)';
  context.save();
  context.translate(width / 2, height / 2);
  Object.assign(context, { lineCap: 'round', lineJoin: 'round' });
  stroke(grey, 8, [-60, -36], [24, -36], [24, 36], [-60, 36], [-60, -36]);
  stroke(grey, 8, [24, -10], [60, -30], [60, 30], [24, 10]);
  stroke(background, 28, [-56, -56], [56, 56]);
  stroke(grey, 8, [-56, -56], [56, 56]);
  context.restore();
}

export function paintPictures(
  context: Context,
  background: string,
  layouts: readonly PictureLayout[],
  pictureOf: (id: string) => Picture | undefined,
): void {
  context.fillStyle = background;
  context.fillRect(0, 0, programSize.width, programSize.height);
  const layout = chooseLayout(layouts, (id) => pictureOf(id) !== undefined);
  for (const picture of layout ?? []) paintOne(context, picture, pictureOf(picture.id)!);
  if (!layout?.length) drawCameraOff(context, background);
}
