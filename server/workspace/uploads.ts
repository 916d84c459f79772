/*
 * Keeps sent files in memory by id and describes them for messages. Storing a file and describing
 * it are separate steps: the attachment is built from the record alone, and its link carries the
 * id under which the file can be fetched again.
 */
import { randomId } from './ids';
import type { Attachment, Room, Upload, User } from './types';

type NewUpload = Pick<Upload, 'name' | 'type' | 'content'> & Partial<Upload>;

/** Files that were sent to rooms. */
export class Uploads {
  private byId = new Map<string, Upload>();

  add(room: Room, sender: User, given: NewUpload): Upload {
    // What is given comes last and so wins over the defaults, for instance a fixed id or an
    // earlier upload time.
    const upload: Upload = {
      _id: randomId(),
      rid: room._id,
      userId: sender._id,
      size: given.content.length,
      uploadedAt: new Date(),
      ...given,
    };
    this.byId.set(upload._id, upload);
    return upload;
  }

  get(id: string): Upload | undefined {
    return this.byId.get(id);
  }

  /** What the message that carries the file says about it. */
  attachment(upload: Upload, description?: string): Attachment {
    // Encoding keeps the name in one path segment: "a/b.png" becomes "a%2Fb.png".
    const link = `/file-upload/${upload._id}/${encodeURIComponent(upload.name)}`;
    return {
      title: upload.name,
      title_link: link,
      title_link_download: true,
      type: 'file',
      ...(description && { description }),
      ...(upload.type.startsWith('image/') && {
        image_url: link,
        image_type: upload.type,
        image_size: upload.size,
        image_dimensions: upload.dimensions,
      }),
      ...(upload.type.startsWith('audio/') && {
        audio_url: link,
        audio_type: upload.type,
        audio_size: upload.size,
      }),
      ...(upload.type.startsWith('video/') && {
        video_url: link,
        video_type: upload.type,
        video_size: upload.size,
      }),
    };
  }
}
