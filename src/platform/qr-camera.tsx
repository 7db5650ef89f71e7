/**
 * Shows the picture of the back camera and reads QR codes in it. Without a camera, people can choose a picture file
 * instead.
 */
import { type ChangeEvent, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, Image, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { asking } from '#/platform/browser-questions';
import { dialogs } from '#/platform/dialogs';
import { isViewInFront } from '#/platform/key-presses';
import { latePart, type PartMissing } from '#/platform/late-parts';

type QrCameraProps = {
  /** Called each time a code is found. */
  onBarcodes: (event: { barcodes: { data: string }[] }) => void;
  /** Shown if the user hasn't allowed the camera. */
  notAuthorizedView: ReactNode;
  /** Shown on top of the picture while the code reader is missing. */
  notLoadedView: (failure: PartMissing) => ReactNode;
  /** The app's explanation before the browser asks for the camera. */
  permission: { title: string; message: string; ok: string; cancel: string };
  /** The size of the square in the middle, in points. A code in this square comes before others. */
  aim: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

type Phase = 'starting' | 'running' | 'refused' | 'missing';

type ReadCode = typeof import('jsqr').default;

const loadReader = latePart(() => import('jsqr'));

/** Milliseconds between two attempts to find a code. */
const lookInterval = 100;
/** Milliseconds until the next attempt to load the code reader. */
const loadInterval = 1000;
/**
 * A code outside the square counts only after this many attempts in a row have found none in it, because people may
 * still be aiming.
 */
const looksAside = 10;
/** A code that fills the square needs some space around it to be found. */
const margin = 1.2;
/** Widths in pixels. They are enough for a code that fills the square, and for a small code in a photo. */
const cameraWidth = 480;
const fileWidth = 1200;

/** The size of a part in the middle of the picture, in the picture's own pixels. */
type Part = { width: number; height: number };
type Picture = Part & { image: CanvasImageSource };

/** Searches for a code in a copy of the part. The copy is at most `widest` pixels wide. */
function findCode(readCode: ReadCode, picture: Picture, widest: number, part: Part = picture): string | undefined {
  const { image } = picture;
  const width = Math.min(part.width, picture.width);
  const height = Math.min(part.height, picture.height);
  const scale = Math.min(1, widest / width);
  const size = [Math.round(width * scale), Math.round(height * scale)] as const;
  const context = new OffscreenCanvas(...size).getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('This browser cannot read pictures.');
  const corner = [(picture.width - width) / 2, (picture.height - height) / 2] as const;
  context.drawImage(image, ...corner, width, height, 0, 0, ...size);
  return readCode(context.getImageData(0, 0, ...size).data, ...size)?.data;
}

/** Calculates which parts of the camera's picture people see. It fills its view, so two of its sides are cut off. */
function partsInView({ videoWidth, videoHeight, clientWidth, clientHeight }: HTMLVideoElement, aim: number) {
  const pixels = Math.min(videoWidth / clientWidth, videoHeight / clientHeight);
  const side = aim * margin * pixels;
  return {
    aimed: { width: Math.min(side, clientWidth * pixels), height: Math.min(side, clientHeight * pixels) },
    shown: { width: clientWidth * pixels, height: clientHeight * pixels },
  };
}

/** Returns `undefined` in browsers that can't tell. Those ask the user by themselves. */
const askBrowser = async (): Promise<PermissionStatus | undefined> =>
  navigator.permissions?.query({ name: 'camera' } as unknown as PermissionDescriptor).catch(() => undefined);

async function askFirst({ title, message, ok, cancel }: QrCameraProps['permission']): Promise<boolean> {
  if ((await askBrowser())?.state !== 'prompt') return true;
  return new Promise((answer) =>
    dialogs.alert({
      title,
      message,
      buttons: [
        { text: cancel, style: 'cancel', onPress: () => answer(false) },
        { text: ok, onPress: () => answer(true) },
      ],
    }),
  );
}

async function openCamera(permission: QrCameraProps['permission']): Promise<MediaStream | 'refused' | 'missing'> {
  // This is missing on pages without a secure connection.
  if (!navigator.mediaDevices) return 'missing';
  const devices = await navigator.mediaDevices.enumerateDevices();
  if (!devices.some(({ kind }) => kind === 'videoinput')) return 'missing';
  if (!(await askFirst(permission))) return 'refused';
  const video = { facingMode: 'environment', width: { ideal: 1280 } };
  return asking(navigator.mediaDevices.getUserMedia({ video })).catch((error: unknown) => {
    return error instanceof DOMException && error.name === 'NotAllowedError' ? 'refused' : 'missing';
  });
}

function useCamera(video: RefObject<HTMLVideoElement | null>, permission: QrCameraProps['permission']): Phase {
  const [camera, setCamera] = useState<MediaStream | Exclude<Phase, 'running'>>('starting');

  // biome-ignore lint/correctness/useExhaustiveDependencies: the camera is opened with the first texts.
  useEffect(() => {
    let isGone = false;
    let latest: Awaited<ReturnType<typeof openCamera>> | undefined;
    let status: PermissionStatus | undefined;
    const stop = () => {
      if (latest instanceof MediaStream) for (const track of latest.getTracks()) track.stop();
    };

    const start = async () => {
      latest = undefined;
      latest = await openCamera(permission);
      if (isGone) return stop();
      // The camera was unplugged or isn't allowed any more. There may be another one.
      if (latest instanceof MediaStream) for (const track of latest.getTracks()) track.addEventListener('ended', start);
      setCamera(latest);
    };
    /** The user may have allowed the camera in the browser's settings. */
    const startIfAllowed = () => {
      if (latest === 'refused' && status?.state !== 'denied') void start();
    };
    void start();
    void askBrowser().then((answer) => {
      if (isGone) return;
      status = answer;
      status?.addEventListener('change', startIfAllowed);
    });
    return () => {
      isGone = true;
      status?.removeEventListener('change', startIfAllowed);
      stop();
    };
  }, []);

  useEffect(() => {
    if (camera instanceof MediaStream && video.current) video.current.srcObject = camera;
  }, [camera, video]);

  return camera instanceof MediaStream ? 'running' : camera;
}

/** If the device is offline, it tries again until the code reader has loaded. */
function useReader(): { readCode?: ReadCode; failure?: PartMissing } {
  const [reader, setReader] = useState<{ readCode?: ReadCode; failure?: PartMissing }>({});

  useEffect(() => {
    let hasLeft = false;
    let timer: ReturnType<typeof setTimeout>;
    const load = async (request: () => ReturnType<typeof loadReader> = loadReader) => {
      const next = await request().then(
        (part) => ({ readCode: part.default }),
        (failure: PartMissing) => ({ failure }),
      );
      if (hasLeft) return;
      setReader(next);
      if ('failure' in next && next.failure.obstacle === 'unreachable') {
        timer = setTimeout(load, loadInterval, loadReader.inAdvance);
      }
    };
    void load();
    return () => {
      hasLeft = true;
      clearTimeout(timer);
    };
  }, []);

  return reader;
}

export function QrCamera(props: QrCameraProps) {
  const { onBarcodes, notAuthorizedView, notLoadedView, permission, aim, style, children } = props;
  const video = useRef<HTMLVideoElement>(null);
  const phase = useCamera(video, permission);
  const { readCode, failure } = useReader();
  const latest = useRef(onBarcodes);
  latest.current = onBarcodes;

  useEffect(() => {
    if (phase !== 'running' || !readCode) return;
    let misses = 0;
    const search = (image: HTMLVideoElement) => {
      const picture = { image, width: image.videoWidth, height: image.videoHeight };
      const { aimed, shown } = partsInView(image, aim);
      const data = findCode(readCode, picture, cameraWidth, aimed);
      misses = data ? 0 : misses + 1;
      return data ?? (misses > looksAside ? findCode(readCode, picture, cameraWidth, shown) : undefined);
    };
    const look = () => {
      const image = video.current;
      if (!image?.videoWidth || !image.clientWidth || document.hidden) return;
      const data = search(image);
      if (data) latest.current({ barcodes: [{ data }] });
    };
    const timer = setInterval(look, lookInterval);
    return () => clearInterval(timer);
  }, [phase, aim, readCode]);

  if (phase === 'refused') return notAuthorizedView;
  return (
    <View style={[styles.ground, style]}>
      {phase !== 'missing' && <video ref={video} autoPlay muted playsInline style={{ ...fill, objectFit: 'cover' }} />}
      {children}
      {phase === 'missing' && readCode && (
        <PictureFile onCode={(data) => onBarcodes({ barcodes: [{ data }] })} readCode={readCode} />
      )}
      {failure && notLoadedView(failure)}
    </View>
  );
}

/** This covers the camera's picture, but only its own controls accept touches. */
function PictureFile({ onCode, readCode }: { onCode: (data: string) => void; readCode: ReadCode }) {
  const [isUnread, setIsUnread] = useState(false);
  const state = isUnread ? 'There is no QR code in this picture.' : 'No camera was found.';
  const place = useRef<View>(null);
  // People would take the text for a part of what is in front.
  useEffect(() => {
    if (isViewInFront(place.current)) AccessibilityInfo.announceForAccessibility(state);
  }, [state]);

  const read = async ({ target }: ChangeEvent<HTMLInputElement>) => {
    const file = target.files?.[0];
    // Without this, choosing the same file again would have no effect.
    target.value = '';
    if (!file) return;
    // A file that isn't a picture counts as one without a code.
    const image = await createImageBitmap(file).catch(() => undefined);
    const data = image && findCode(readCode, { image, width: image.width, height: image.height }, fileWidth);
    setIsUnread(!data);
    if (data) onCode(data);
  };

  return (
    <View ref={place} style={styles.file} pointerEvents="box-none">
      <label style={{ position: 'relative', overflow: 'hidden' }}>
        <View style={styles.choice}>
          <Image source={{ uri: 'icon_qr' }} style={styles.icon} />
          <Text style={styles.text}>Choose a picture of a QR code</Text>
        </View>
        <input type="file" accept="image/*" onChange={read} style={{ ...fill, opacity: 0, cursor: 'pointer' }} />
      </label>
      <Text style={styles.text}>{state}</Text>
    </View>
  );
}

const fill = { position: 'absolute', inset: 0, width: '100%', height: '100%' } as const;

const styles = StyleSheet.create({
  ground: { flex: 1, overflow: 'hidden', backgroundColor: '#000' },
  file: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: 12 },
  choice: { width: 180, padding: 16, gap: 12, alignItems: 'center', borderRadius: 16, backgroundColor: '#22242f' },
  icon: { width: 32, height: 32, tintColor: '#fff' },
  text: { color: '#fff', fontSize: 15, fontFamily: 'Proxima Nova Regular', textAlign: 'center' },
});
