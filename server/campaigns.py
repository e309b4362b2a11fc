"""The campaign server, which hands out our own advertisements:  ./serve --campaigns [--port 8780]

Answers, pages and files lie in server/campaigns and assets/Promo. Browse its front page for the clicks and impressions
that games told of, and to make it fail or fall silent. One port speaks http and https.
"""
import argparse
import html
import http.server
import json
import mimetypes
import os
import socket
import ssl
import subprocess
import time
import urllib.parse

TOP = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
CAMPAIGNS = f"{TOP}/server/campaigns"
FOLDERS = {"files": f"{TOP}/assets/Promo", "pages": f"{CAMPAIGNS}/pages"}
SECRETS = f"{TOP}/build/campaigns"  # made here, for this machine alone
TLS_GREETING = 0x16  # the first byte of one

mimetypes.add_type("video/webm", ".webm")


def certificate():
    """Of localhost only: games trust it for nothing else."""
    paths = f"{SECRETS}/localhost.pem", f"{SECRETS}/localhost.key"
    if not all(map(os.path.exists, paths)):
        os.makedirs(SECRETS, mode=0o700, exist_ok=True)
        names = "subjectAltName=DNS:localhost,IP:127.0.0.1"
        command = "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 3650 -subj /CN=localhost"
        subprocess.run(
            [*command.split(), "-addext", names, "-out", paths[0], "-keyout", paths[1]], check=True, stderr=subprocess.DEVNULL
        )
    return paths


class Server(http.server.ThreadingHTTPServer):
    daemon_threads = True

    def __init__(self, port, mode):
        self.mode = mode  # "well", "fail" or "silent"
        self.told = []  # clicks and impressions, oldest first
        self.tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        self.tls.load_cert_chain(*certificate())
        super().__init__(("127.0.0.1", port), Handler)

    def finish_request(self, request, client_address):
        """On the connection's own thread: whoever connects and says nothing holds up nobody."""
        request.settimeout(30)
        try:
            first = request.recv(1, socket.MSG_PEEK)
            if first and first[0] == TLS_GREETING:
                request = self.tls.wrap_socket(request, server_side=True)
            super().finish_request(request, client_address)
        except OSError:
            pass  # it went away


class Handler(http.server.BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"

    def do_GET(self):
        address = urllib.parse.urlsplit(self.path)
        path, query = urllib.parse.unquote(address.path), dict(urllib.parse.parse_qsl(address.query))
        if path == "/" or path == "/told":
            if query.get("mode") in ("well", "fail", "silent"):
                self.server.mode = query["mode"]
            return self.answer(self.overview()) if path == "/" else self.answer(json.dumps(self.server.told), "application/json")
        if self.is_out_of_order():
            return
        if path in ("/click", "/impression"):
            self.server.told.append({"kind": path[1:], "time": time.strftime("%H:%M:%S"), **query})
            print(f"{path[1:]:<10} {query.get('unit', '?'):<16} {query.get('game', '?')}", flush=True)
            return self.answer("")
        self.send_file(path)

    def do_POST(self):
        body = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        if self.is_out_of_order():
            return
        if self.path == "/api/runtime/MoreGamesQueue":
            return self.answer(self.text("more-games.json"), "application/json")
        if self.path != "/api/runtime/queue":
            return self.answer("There is no such route.", status=404)
        try:
            queue = json.loads(body).get("queueName")
        except (ValueError, AttributeError):
            return self.answer("The query is no JSON object.", status=400)
        print(f"queue      {queue}", flush=True)
        self.answer(self.text("queue-offline.json" if queue == "offline" else "queue-default.json"), "application/json")

    def is_out_of_order(self):
        while self.server.mode == "silent":  # until told otherwise
            time.sleep(0.5)
        fails = self.server.mode == "fail"
        if fails:
            self.answer("Told to fail.", status=503)
        return fails

    def text(self, name):
        """With this server's address where the file leaves room for it."""
        scheme = "https" if isinstance(self.connection, ssl.SSLSocket) else "http"
        host = self.headers.get("Host", f"localhost:{self.server.server_port}")
        return open(f"{CAMPAIGNS}/{name}", encoding="utf-8").read().replace("{server}", f"{scheme}://{host}")

    def send_file(self, path):
        kind, _, name = path.strip("/").partition("/")
        folder = FOLDERS.get(kind)
        file = os.path.realpath(f"{folder}/{name}") if folder else ""
        if not folder or not file.startswith(os.path.realpath(folder) + os.sep) or not os.path.isfile(file):
            return self.answer("There is no such file.", status=404)
        if file.endswith(".html"):
            return self.answer(self.text(f"pages/{name}"), "text/html")
        # Games name a file by its type, compared whole: no charset.
        self.answer(open(file, "rb").read(), mimetypes.guess_type(file)[0] or "application/octet-stream")

    def overview(self):
        modes = " · ".join(f"<a href='/?mode={m}'>{'<b>' * (m == self.server.mode)}{m}</b></a>" for m in ("well", "fail", "silent"))
        columns = ("time", "kind", "unit", "game", "creative")
        row = lambda entry: "".join(f"<td>{html.escape(entry.get(c, ''))}</td>" for c in columns)
        rows = "".join(f"<tr>{row(entry)}</tr>" for entry in reversed(self.server.told))
        return f"<!doctype html><meta charset=utf-8><title>Campaigns</title><p>Answers: {modes}<table cellpadding=4>{rows}</table>"

    def answer(self, body, kind="text/html", status=200):
        body = body.encode() if isinstance(body, str) else body
        self.send_response(status)
        self.send_header("Content-Type", kind)
        self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        self.wfile.write(body)

    def log_message(self, *_):
        """What matters is printed above."""


def main():
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument("--port", type=int, default=8780, help="as the game's configuration has it")
    options.add_argument("--mode", choices=("well", "fail", "silent"), default="well")
    chosen = options.parse_args()
    try:
        server = Server(chosen.port, chosen.mode)
    except (OSError, OverflowError) as error:
        options.error(f"port {chosen.port} can't be had: {error}")
    print(f"Campaigns at http://localhost:{server.server_port}. Ctrl-C ends it.", flush=True)
    try:
        server.serve_forever()
    except KeyboardInterrupt:
        pass


if __name__ == "__main__":
    main()
