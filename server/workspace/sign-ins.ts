import { randomId } from './ids';

interface Answer {
  userId: string;
  secret: string;
}

/** Sign-ins at the identity provider, from the choice of the account to the app's login. */
export class SignIns {
  private tickets = new Map<string, string>();
  private answers = new Map<string, Answer>();

  /** What the provider sends the browser back to the chat server with, good for one use. */
  issueTicket(userId: string): string {
    const ticket = randomId();
    this.tickets.set(ticket, userId);
    return ticket;
  }

  /** Keeps the user for the app that knows the token. Answers the secret that it has to show too, in some protocols. */
  accept(ticket: string | null, credentialToken: string): string | undefined {
    const userId = this.tickets.get(ticket ?? '');
    if (!userId || !credentialToken) return undefined;
    this.tickets.delete(ticket!);
    const secret = randomId();
    this.answers.set(credentialToken, { userId, secret });
    return secret;
  }

  find(credentialToken: unknown): Answer | undefined {
    return typeof credentialToken === 'string' ? this.answers.get(credentialToken) : undefined;
  }

  spend(credentialToken: string) {
    this.answers.delete(credentialToken);
  }
}
