/** In pixels, what every programme is painted on. */
export const programSize = { width: 1280, height: 720 };

interface Size {
  width: number;
  height: number;
}

export interface Rectangle extends Size {
  x: number;
  y: number;
}

/** Where a picture stands that is shown whole, in the middle of a place. */
export function fitInto(place: Rectangle, { width, height }: Size): Rectangle {
  const scale = Math.min(place.width / width, place.height / height);
  const fitted = { width: width * scale, height: height * scale };
  return {
    x: place.x + (place.width - fitted.width) / 2,
    y: place.y + (place.height - fitted.height) / 2,
    ...fitted,
  };
}

/** What is seen of a picture that fills a place of another shape. */
export function cropFor(place: Size, { width, height }: Size): Rectangle {
  const shape = place.width / place.height;
  const seen =
    width / height > shape ? { width: height * shape, height } : { width, height: width / shape };
  return { x: (width - seen.width) / 2, y: (height - seen.height) / 2, ...seen };
}

const sizeOf = ({ videoWidth, videoHeight }: HTMLVideoElement): Size => ({
  width: videoWidth,
  height: videoHeight,
});

/** Whether a picture has arrived that can be painted. */
export const hasFrame = ({ srcObject, readyState, videoWidth }: HTMLVideoElement): boolean =>
  srcObject !== null && readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && videoWidth > 0;

export function paintWhole(
  context: CanvasRenderingContext2D,
  video: HTMLVideoElement,
  place: Rectangle,
): void {
  const { x, y, width, height } = fitInto(place, sizeOf(video));
  context.drawImage(video, x, y, width, height);
}

const pictureWidth = Math.round(programSize.width * 0.26);
const pictureHeight = Math.round((pictureWidth * 9) / 16);
const margin = 24;
const border = 4;

/** The camera beside a shared screen. */
const corner: Rectangle = {
  x: programSize.width - margin - pictureWidth,
  y: programSize.height - margin - pictureHeight,
  width: pictureWidth,
  height: pictureHeight,
};

const wholePicture: Rectangle = { x: 0, y: 0, ...programSize };

/** The screen with the camera in its corner, or what there is of the two. */
export function paintProgram(
  context: CanvasRenderingContext2D,
  background: string,
  screen: HTMLVideoElement,
  camera: HTMLVideoElement,
): void {
  context.fillStyle = background;
  context.fillRect(0, 0, programSize.width, programSize.height);
  const isShared = hasFrame(screen);
  const isFilmed = hasFrame(camera);
  if (isShared) paintWhole(context, screen, wholePicture);
  else if (isFilmed) paintWhole(context, camera, wholePicture);
  if (!isShared || !isFilmed) return;
  const { x, y, width, height } = corner;
  context.fillRect(x - border, y - border, width + 2 * border, height + 2 * border);
  const seen = cropFor(corner, sizeOf(camera));
  context.drawImage(camera, seen.x, seen.y, seen.width, seen.height, x, y, width, height);
}

/** A video that nobody sees: its pictures are painted elsewhere. */
export function hiddenVideo(): HTMLVideoElement {
  const video = document.createElement('video');
  video.autoplay = true;
  video.muted = true;
  video.playsInline = true;
  return video;
}

export function showIn(video: HTMLVideoElement, stream: MediaStream | undefined): void {
  if (video.srcObject === (stream ?? null)) return;
  video.srcObject = stream ?? null;
  if (stream) video.play().catch(() => {});
  else video.removeAttribute('src');
}
