/*
 * Plays the conference server with a single static page under a host name of its own.
 * offerConferences writes that host into the workspace's settings, isConference recognises
 * requests that arrive for it, and conferencePage answers them. The page joins nobody to anything:
 * it shows the user's own camera and a line saying that others are awaited.
 */
import type { ServerResponse } from 'node:http';
import type { Workspace } from '../workspace/workspace';

/**
 * Stands for the conference server of a real installation. It has a host name of its own, so that browsers keep
 * its pages apart from the app's, as they would there.
 */
const HOST = 'meet.localhost';

/**
 * The host name is compared without its port, so this holds whichever port the server got.
 */
export const isConference = ({ hostname }: URL) => hostname === HOST;

/**
 * Needs the port that the server really listens on, and has to run again for each newly planted
 * workspace. With port 3000 the setting becomes "meet.localhost:3000".
 */
export function offerConferences({ settings }: Workspace, port: number) {
  const domain = settings.get('Jitsi_Domain');
  // A workspace without this setting is left as it is.
  if (domain) settings.set(domain, `${HOST}:${port}`);
}

export function conferencePage(response: ServerResponse) {
  response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-cache' });
  response.end(PAGE);
}

/**
 * Whether the camera is wanted stands in the fragment of the address, which browsers don't send
 * along, so the script has to read it and the server sends the same page to everyone.
 */
const PAGE = `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>会议</title>
<style>
body { margin: 0; height: 100vh; display: grid; place-content: center; justify-items: center; gap: 12px;
  overflow: hidden; background: #16181a; color: #e8eaed; text-align: center;
  font: 16px/1.5 -apple-system, "PingFang SC", "Noto Sans CJK SC", "Microsoft YaHei", sans-serif; }
video { position: fixed; inset: 0; width: 100%; height: 100%; object-fit: cover; transform: scaleX(-1); }
video[hidden] { display: none; }
h1, p { position: relative; margin: 0; padding: 0 24px; text-shadow: 0 1px 6px #000; }
h1 { font-size: 20px; font-weight: 600; }
p { color: #c5cad0; }
</style>
</head>
<body>
<video autoplay muted playsinline hidden></video>
<h1>您已加入会议</h1>
<p role="status">正在等待其他人加入…</p>
<script>
const audioOnly = location.hash.includes('startAudioOnly=true');
const video = document.querySelector('video');
navigator.mediaDevices?.getUserMedia({ audio: true, video: !audioOnly }).then(
  (stream) => {
    video.srcObject = stream;
    video.hidden = audioOnly;
  },
  () => {
    document.querySelector('p').textContent = audioOnly ? '麦克风未开启' : '摄像头和麦克风未开启';
  },
);
</script>
</body>
</html>
`;
