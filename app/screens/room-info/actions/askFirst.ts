/*
 * Turns the two callbacks of the confirmation alert into one promise of yes or no, for callers to
 * await.
 */
import { showConfirmationAlert } from '@/lib/alert';

type Question = { title?: string; message: string; confirmationText: string };

/** Whether the user really wants it. */
export const askFirst = (question: Question) =>
  new Promise<boolean>((resolve) =>
    showConfirmationAlert({
      ...question,
      onPress: () => resolve(true),
      onCancel: () => resolve(false),
    }),
  );
